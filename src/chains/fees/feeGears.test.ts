import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { jsonrpc } from '@/services/http/client';
import { startServer } from '@/services/http/testServer';
import { feeGearsAllDb } from '@/store/localData/globalStates';
import type { NetworkRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { showLocalData } from '@/store/testStore';
import { ALICE, startWalletStore } from '@/store/wallets/testStore';
import { createWallet, switchCurrentWallet } from '@/store/wallets/walletActions';
import { type LocalNetwork, startLocalNetwork } from '../../../local/network';
import { getFeeGears } from './feeGears';

const app = vi.hoisted(() => ({ url: '' }));

vi.mock('@/services/http/hosts', () => ({
  getBlockchainHost: (chainType: string) => `${app.url}/hosts/${chainType}`,
  getWalletJsonrpcV3Host: () => `${app.url}/hosts/wallet/jsonrpc`,
}));
vi.mock('@/services/http/client', () => import('@/services/http/testClient'));

const toNetwork = (id: string, chainId: number, selectedRpc: string) => {
  const caip2 = `eip155:${chainId}`;
  const rpcUrlObjs = [{ url: selectedRpc }];
  return { id, chainId, caip2, chainType: 'ETHEREUM', selectedRpc, rpcUrlObjs } as NetworkRecord;
};

function start(...networks: NetworkRecord[]) {
  startWalletStore(networks);
  dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address: ALICE }, network: { id: 'mainnet' } }));
  dispatch(switchCurrentWallet(`ETHEREUM-${ALICE}`));
}

let local: LocalNetwork;

beforeAll(async () => {
  local = await startLocalNetwork({ port: 0 });
  app.url = local.url;
  const goerliUrl = `${local.url}/nodes/eip155-5`;
  start(
    toNetwork('mainnet', 1, local.ethereumUrl),
    toNetwork('goerli', 5, goerliUrl),
    toNetwork('legacy', 1337, goerliUrl),
  );
});
afterAll(() => local.close());

const GWEI = 10n ** 9n;

it("reads the gears of another network than the current one from that network's node", async () => {
  local.goerli.holdBlocks(true);
  await local.goerli.request('anvil_setNextBlockBaseFeePerGas', [`0x${(50n * GWEI).toString(16)}`]);
  await local.goerli.request('evm_mine');
  const price = String(BigInt(await local.goerli.request<string>('eth_gasPrice')) + 1235n);
  const tip = String(BigInt(await local.goerli.request<string>('eth_maxPriorityFeePerGas')));

  const baseFee = BigInt(price) - BigInt(tip);

  const feeGears = await getFeeGears('ETHEREUM', '0x5');
  expect(feeGears).toMatchObject({
    gears: [
      {
        speed: 'AVERAGE',
        gasPrice: price,
        feePrice: price,
        maxFeePerGas: String(baseFee * 2n + BigInt(tip)),
        maxPriorityFeePerGas: tip,
      },
    ],
    baseFeePerGas: String(baseFee),
    defaultGear: 0,
    provider: 'Node',
  });
  expect(BigInt(price)).toBeGreaterThan(40n * GWEI);

  const legacy = await getFeeGears('ETHEREUM', 1337);
  const legacyPrice = String((BigInt(price) * 11n + 9n) / 10n);
  expect(legacy.gears).toEqual([{ speed: 'AVERAGE', gasPrice: legacyPrice, feePrice: legacyPrice }]);
  expect(legacy).not.toHaveProperty('baseFeePerGas');
  await expect(getFeeGears('ETHEREUM', 56)).rejects.toThrow('network_not_match');
});

it('takes the gears of Ethereum and of other chains from the wallet server, each rate under both names', async () => {
  const [ethereum, bitcoin, filecoin] = await Promise.all([
    getFeeGears(),
    getFeeGears('BITCOIN'),
    getFeeGears('FILECOIN'),
  ]);
  expect(ethereum).toMatchObject({ provider: 'local', defaultGear: 1 });
  for (const { gears } of [ethereum, bitcoin]) {
    expect(gears).toHaveLength(3);
    for (const { gasPrice, feePrice } of gears) {
      expect(gasPrice).toMatch(/^\d+$/);
      expect(feePrice).toBe(gasPrice);
    }
  }
  expect(filecoin.baseFee).toBe('100');
});

it('takes no priority fee above the whole fee, and nothing that is no quantity', async () => {
  const answers: Record<string, unknown> = { eth_gasPrice: '0x1', eth_maxPriorityFeePerGas: '0xffff' };
  const node = await startServer(({ body }) => {
    const { id, method } = body as { id: number; method: string };
    return { body: { id, result: answers[method] } };
  });
  start(toNetwork('polygon', 137, node.url));
  expect(await getFeeGears('ETHEREUM', 137)).toMatchObject({
    gears: [{ maxFeePerGas: '1236', maxPriorityFeePerGas: '1236' }],
    baseFeePerGas: '0',
  });
  answers.eth_maxPriorityFeePerGas = '1e999';
  await expect(getFeeGears('ETHEREUM', 137)).rejects.toThrow('invalid_number');
  await node.stop();
});

it.each([
  ['levels whose name is no text', [{ speed: 7 }]],
  ['no levels', []],
])('refuses %s', async (_, gears) => {
  const server = await startServer(() => ({ body: { id: 1, result: { gears } } }));
  const { url } = app;
  app.url = server.url;
  await expect(getFeeGears('BITCOIN')).rejects.toThrow('invalid_response');
  app.url = url;
  await server.stop();
});

it("takes Ethereum's one level from the node while there are none of the server's to go on with", async () => {
  const { url } = app;
  app.url = 'http://127.0.0.1:1';
  start(toNetwork('mainnet', 1, local.ethereumUrl));
  const store = (provider: string, updatedAt?: number) =>
    showLocalData(feeGearsAllDb, { ETHEREUM: { 1: { gears: [], defaultGear: 0, provider, updatedAt } } });
  for (const provider of ['', 'Node']) {
    if (provider) store(provider);
    expect(await getFeeGears('ETHEREUM', 1)).toMatchObject({
      provider: 'Node',
      gears: [{ speed: 'AVERAGE' }],
    });
  }
  store('local');
  await expect(getFeeGears('ETHEREUM', 1)).rejects.toThrow();
  store('local', Date.now() / 1000 - 3600);
  expect(await getFeeGears('ETHEREUM', 1)).toMatchObject({ provider: 'Node' });
  // Who refuses to sign in would otherwise pay at the price of long ago.
  vi.spyOn(jsonrpc, 'get').mockRejectedValueOnce(new Error('user_canceled'));
  expect(await getFeeGears('ETHEREUM', 1)).toMatchObject({ provider: 'Node' });
  app.url = url;
});
