import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { bitcoinCashClient, litecoinClient } from '@/chains/bitcoin/family';
import { providerRegistry } from '@/chains/providers/providers';
import { openTestAccount } from '@/chains/testAccount';
import { accountXpub } from '@/native/keyStore/chains/subKeys';
import type { AccountSpec, Utxo } from '@/native/keyStore/chains/types';
import { encryptXpub, readXpubSettings } from '@/native/keyStore/xpub';
import type { WalletRecord } from '@/store/models/types';
import { type LocalNetwork, startLocalNetwork } from '../../../local/network';
import { payBitcoin } from '../../../local/services/bitcoin';
import type { BitcoinFamily } from './family';
import { generateTxHashBySignature } from './helpers';
import * as bitcoin from './walletServer';

const app = vi.hoisted(() => ({
  url: '',
  wallets: new Map<string, object>(),
  lie: undefined as object | undefined,
  calls: [] as { url: string; method: string; params: unknown }[],
}));

vi.mock('@/store/wallets/walletSelectors', () => ({
  selectWalletById: (id: string) => app.wallets.get(id) ?? null,
}));
vi.mock('@/services/http/hosts', () => ({
  getBlockchainHost: (service: string) => `${app.url}/hosts/${service}`,
}));
vi.mock('@/services/http/client', async () => {
  const { jsonrpc } = await import('@/services/http/testClient');
  return {
    jsonrpc: {
      get(url: string, method: string, params: unknown) {
        app.calls.push({ url: url.replace(app.url, ''), method, params });
        return app.lie ?? jsonrpc.get(url, method, params);
      },
    },
  };
});

let local: LocalNetwork;

beforeAll(async () => {
  local = await startLocalNetwork({ port: 0 });
  app.url = local.url;
  const node = `${local.url}/nodes/bip122-000000000019d6689c085ae165831e93`;
  providerRegistry.btc.setProvider(node, `${local.url}/nodes/omni`);
  providerRegistry.ltc.setProvider(`${local.url}/nodes/bip122-12a765e31ffd4059bada1e25190f6e98`);
  providerRegistry.bch.setProvider(`${local.url}/nodes/bch-000000000019d6689c085ae165831e93`);
});
afterAll(() => local.close());
beforeEach(() => {
  app.lie = undefined;
  app.calls.length = 0;
});

async function makeWallet<Chain extends BitcoinFamily>(spec: AccountSpec & { chainType: Chain }) {
  const account = await openTestAccount(spec);
  const encXPub = encryptXpub(accountXpub(account.source, spec), readXpubSettings());
  const id = `${spec.chainType}-${account.address}`;
  const wallet: WalletRecord = {
    id,
    chainType: spec.chainType,
    address: account.address,
    segWit: spec.segWit,
    encXPub,
    networkConfig: { currentId: null },
  };
  app.wallets.set(id, wallet);
  return { account, wallet };
}

const RECEIVER = '1BpEi6DfDAUFd7GtittLSdBeYJvcoaVggu';

it('pays from a SegWit wallet: balance, coins, broadcast and confirmations', async () => {
  const { account, wallet } = await makeWallet({
    chainType: 'BITCOIN',
    path: "m/49'/0'/0'",
    segWit: 'P2WPKH',
  });
  expect(await bitcoin.getBalance(wallet.address)).toBe('0');
  await expect(bitcoin.getUnspend(wallet, '1000', '10')).rejects.toThrow('insufficient_fund');
  payBitcoin(local.state, 'BITCOIN', wallet.address, 100_000);
  expect(await bitcoin.getBalance(wallet.address, '0x1111111111111111111111111111111111111111')).toBe(
    '100000',
  );
  expect(await bitcoin.getFeeSize(wallet, 'TOTAL')).toBe(226);

  const { unspents, feeSize, internalUsed } = await bitcoin.getUnspend(wallet, '30000', '10');
  const { signature } = account.sign({
    to: RECEIVER,
    amount: '30000',
    fee: feeSize * 10,
    unspents: unspents as Utxo[],
    changeAddressIndex: Number(internalUsed) + 1,
  });
  const hash = await bitcoin.sendRawTransaction(signature);
  expect(hash).toBe(generateTxHashBySignature(signature));
  expect(await bitcoin.getRawTransaction(hash)).toMatchObject({ confirmations: expect.any(Number) });
  expect(await bitcoin.getBalance(wallet.address)).toBe('67740');
  await expect(bitcoin.sendRawTransaction(signature)).rejects.toMatchObject({ code: -25 });

  const [first] = await bitcoin.getWalletAddresses(wallet);
  expect(first).toEqual({ type: 'EXTERNAL', address: wallet.address, derivedPath: '0/0' });
});

it.each([
  [undefined, 99_999_999, 18],
  [undefined, 18, 18],
  [undefined, -1, -1],
  [30, 49, 48],
  [30, 48, 48],
  [30, 3, 3],
  [30, 'far away', 30],
  [30, null, 30],
])(
  'after change at place %s, a server that names place %s has it sent behind %s',
  async (known, told, followed) => {
    const { wallet } = await makeWallet({ chainType: 'BITCOIN', path: "m/44'/0'/0'" });
    Object.assign(wallet, { internalUsed: known });
    app.lie = { unspents: [], feeSize: 226, internalUsed: told };
    const answers = [
      bitcoin.getUnspend(wallet, '1000', '10'),
      bitcoin.getOmniUnspend(wallet, '1', '10', 'BTC', 31),
    ];
    for (const answer of await Promise.all(answers)) expect(answer.internalUsed).toBe(followed);
  },
);

it('reads the numbers that a server writes as texts', async () => {
  const { wallet } = await makeWallet({ chainType: 'BITCOIN', path: "m/44'/0'/0'" });
  app.lie = { unspents: [{ vout: '1', amount: '900' }], feeSize: '226', internalUsed: '2' };
  expect(await bitcoin.getUnspend(wallet, '1000', '10')).toEqual({
    unspents: [{ vout: 1, amount: '900' }],
    feeSize: 226,
    internalUsed: 2,
  });
});

it('sends Omni questions to the Omni services, without the extended public key', async () => {
  expect(await bitcoin.getBalance(RECEIVER, 'omni_31')).toBe('0');
  await expect(bitcoin.getRawTransaction('ab', 'omni_31')).rejects.toMatchObject({ code: -5 });
  expect(app.calls).toEqual([
    {
      url: '/hosts/OMNI',
      method: 'wallet.getBalance',
      params: [{ addresses: [RECEIVER], propertyId: 31 }],
    },
    { url: '/nodes/omni', method: 'omni_gettransaction', params: ['ab'] },
  ]);
});

it.each([
  ['LITECOIN', litecoinClient, "m/44'/2'/0'/0/0", (address: string) => address],
  ['BITCOINCASH', bitcoinCashClient, "m/44'/145'/0'/0/0", (address: string) => address.replace(/^.*:/, '')],
] as const)('asks the servers of %s', async (chainType, client, path, toSent) => {
  const { wallet } = await makeWallet({ chainType, path, segWit: 'NONE' });
  const { address, encXPub, segWit } = wallet;
  const account = { addresses: [toSent(address)], encXPub, segWit };
  payBitcoin(local.state, chainType, address, 5000);

  expect(await client.getBlockNumber()).toBeGreaterThan(0);
  expect(await client.getBalance(address)).toBe('5000');
  expect((await client.getUnspend(wallet, '1000', '1')).unspents).toHaveLength(1);
  expect(await client.getFeeSize(wallet, 'RECOMMENDED')).toBe(226);
  await expect(client.getRawTransaction('ab')).rejects.toMatchObject({ code: -5 });
  expect(app.calls.map(({ params }) => params)).toEqual([
    [],
    [account],
    [{ ...account, amount: '1000', feePrice: '1' }],
    [{ ...account, estimateMode: 'RECOMMENDED' }],
    ['ab', 1],
  ]);
  await expect(client.getBalance(RECEIVER)).rejects.toThrow('can_not_find_wallet');
  expect(app.calls).toHaveLength(5);
});
