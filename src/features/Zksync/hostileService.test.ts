/*
 * Plays a zkSync service that gives wrong or endless answers, and checks that the wallet signs
 * only what the user was shown. `answers` holds the service's reply for each method; `beforeEach`
 * restores most of them, and the tests that pay set `get_tx_fee` themselves. The mocked key store
 * keeps the bytes it is asked to sign in `signed`, where the tests look for token, fee and
 * recipient.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { gatewayHttpClient } from '@/platform/gateway';
import type { NetworkRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { ALICE, BOB, mainnet, startWalletStore, USDC } from '@/store/wallets/testStore';
import { readZksyncFacts } from '@/wallet/signer/facts/zksync';
import { sealZksync, type ZksyncPayment } from '@/wallet/signer/zksync';
import { SyncWalletWrapper } from './SyncWalletWrapper';

const signMessage = vi.hoisted(() => vi.fn(async (_message: string | Uint8Array) => `0x${'ab'.repeat(65)}`));
vi.mock('./EthersWallet', () => ({
  createEthersWallet: () => ({ getChainId: async () => 1, signMessage }),
}));
const signed = vi.hoisted(() => [] as string[]);
vi.mock('@/native/bridges/kpx', () => ({
  callKeyStore: async (method: string, { bytes = '' }) => {
    // The other key store calls come through here as well and carry no bytes, hence the default.
    if (method === 'zksync_sign_musig') signed.push(bytes);
    // The signature has 192 digits, which `zksyncCrypto` splits into 64 for the public key and 128
    // for the signature.
    return { privKey: '01', pubKeyHash: 'cd'.repeat(20), signature: 'ef'.repeat(96) };
  },
}));

const NO_KEY = `sync:${'0'.repeat(40)}`;
const shown: ZksyncPayment = {
  ...{ type: 'Transfer', chainId: 1, from: ALICE, to: BOB },
  token: { address: USDC, id: 1, symbol: 'USDC', decimal: 6 },
  ...{ amount: '5000000', fee: '300', keyFee: '400' },
};

/** The service's answers from now on. */
const answers: Record<string, unknown> = {};
beforeEach(() => {
  startWalletStore();
  const place = { chainType: 'ETHEREUM', chainId: 1, walletAddress: ALICE } as const;
  // The wallet's own record says 6 decimals, while the service below claims 8 and another id.
  dispatch(createAssetToken({ ...place, address: USDC, symbol: 'USDC', decimal: 6 }));
  signed.length = 0;
  vi.spyOn(gatewayHttpClient, 'post').mockImplementation(async (_url, body) => {
    const { method } = body as { method: string };
    return { data: { result: answers[method] } } as never;
  });
  Object.assign(answers, {
    contract_address: { mainContract: ALICE },
    tokens: { USDC: { address: USDC, id: 7, decimals: 8 } },
    account_info: { id: 1, committed: { balances: {}, nonce: 0, pubKeyHash: NO_KEY } },
    tx_submit: 'sync-tx:',
    tx_info: { executed: true, success: true },
  });
});

/**
 * The id 1 from the sealed payment in four bytes; the service's 7 would read 00000007.
 */
const TOKEN_ID = '00000001';

test('after the press, the service can change neither token nor amount, and not much of the fee', async () => {
  const account = await SyncWalletWrapper.at(ALICE, { ...mainnet, selectedRpc: '' } as NetworkRecord);
  // One more than twice the 400 shown as `keyFee`. It has to fail before anything is signed, so
  // `signed` stays empty.
  answers.get_tx_fee = { totalFee: '801' };
  await expect(account.pay(sealZksync(shown))).rejects.toThrow('zksync_tx_fee_too_low');
  expect(signed).toEqual([]);

  answers.get_tx_fee = { totalFee: '800' };
  await account.pay(sealZksync(shown));
  // The account has no signing key yet, so the key change is signed first and takes nonce 0; the
  // payment follows with nonce 1.
  const [key, payment] = signed;
  // 800 and 300, each shifted by the five bits of its exponent.
  expect(key).toContain(`${TOKEN_ID}6400`);
  // The ten digits skipped are the packed amount, which the message below confirms as 5.0. The fee
  // is the shown 300, not the 800 the service asks for: 300 * 32 = 9600, or 2580 in hexadecimal.
  expect(payment).toMatch(new RegExp(`${BOB.slice(2)}${TOKEN_ID}.{10}2580`, 'i'));
  expect(signMessage).toHaveBeenLastCalledWith(
    `Transfer 5.0 USDC to: ${BOB.toLowerCase()}\nFee: 0.0003 USDC\nNonce: 1`,
  );
});

test('a token is what its address says, not what the service calls it', async () => {
  const read = (token: object) =>
    readZksyncFacts(sealZksync({ ...shown, token: { ...shown.token, ...token } }));
  // The made-up symbol is gone, and the fee is the sum of both shown fees, 300 + 400 = 700.
  expect(await read({ symbol: 'SHIB' })).toEqual({
    deeds: [
      {
        kind: 'payment',
        amount: '5000000',
        to: BOB,
        asset: { symbol: 'USDC', decimal: 6, contract: USDC },
      },
    ],
    fee: { amount: '700', asset: { symbol: 'USDC', decimal: 6, contract: USDC } },
  });
  // Contradicts the 6 decimals in the wallet's own record.
  await expect(read({ decimal: 8 })).rejects.toThrow('invalid_data');
  // This is ether.
  await expect(read({ id: 0 })).rejects.toThrow('invalid_data');
});

test('what zkSync does not get to within a minute ends: a payment as unknown, a signing key as failed', async () => {
  const account = await SyncWalletWrapper.at(ALICE, { ...mainnet, selectedRpc: '' } as NetworkRecord);
  Object.assign(answers, { get_tx_fee: { totalFee: '400' }, tx_info: { executed: false } });
  vi.useFakeTimers();
  // The expectation is attached before the clock moves, or the rejection would come with nobody
  // handling it.
  const key = expect(account.pay(sealZksync(shown))).rejects.toThrow('zksync_unavailable');
  await vi.advanceTimersByTimeAsync(60_000);
  await key;
  // Only the key change was signed, so the payment never left and `pay` itself may fail.
  expect(signed).toHaveLength(1);

  // The account now has the key hash that the mocked key store gives, so no key change comes
  // first. `pay` then resolves, and only waiting for the receipt fails.
  answers.account_info = {
    id: 1,
    committed: { balances: {}, nonce: 1, pubKeyHash: `sync:${'cd'.repeat(20)}` },
  };
  const payment = await account.pay(sealZksync(shown));
  const receipt = expect(payment.awaitReceipt()).rejects.toThrow('zksync_unavailable');
  await vi.advanceTimersByTimeAsync(60_000);
  await receipt;
  vi.useRealTimers();
});
