/*
 * Checks how heights reach the chain records, with the chain clients replaced by one shared mock.
 * The store's recorded actions show whether anything was written at all, and the mock's arguments
 * show which node was asked. Both are reset before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { dispatch } from '@/store/storeAccessor';
import { createTx } from '@/store/transactions/transactions';
import { bitcoin, mainnet, polygon, startWalletStore } from '@/store/wallets/testStore';
import { selectChainById, selectChainByTx, updateBlockHeightChunk, updateChain } from './chainRecords';

const { getBlockNumber } = vi.hoisted(() => ({ getBlockNumber: vi.fn() }));
vi.mock('@/chains/chainClients', () => ({
  chainClients: { ETHEREUM: { getBlockNumber }, BITCOIN: { getBlockNumber } },
}));

let actions: unknown[];
beforeEach(() => {
  actions = startWalletStore();
  vi.resetAllMocks();
});

test("a new height replaces its network's entry alone; the same height and a failure store nothing", async () => {
  dispatch(
    updateChain({
      id: 'ETHEREUM',
      block: { 'eip155:1': { latest: 5, safe: 3 }, 'eip155:137': { latest: 9 } },
    }),
  );
  // Drops the setup's own action, so that the list shows only what the height updates dispatch.
  actions.length = 0;
  getBlockNumber.mockResolvedValue(5);
  expect(await dispatch(updateBlockHeightChunk('ETHEREUM', mainnet))).toBe(5);
  getBlockNumber.mockRejectedValueOnce(new Error('offline'));
  expect(await dispatch(updateBlockHeightChunk('ETHEREUM', mainnet))).toBeUndefined();
  expect(actions).toEqual([]);

  // The entry is replaced and not merged: `safe: 3` belonged to height 5 and goes with it, while
  // the entry of eip155:137 stays.
  getBlockNumber.mockResolvedValue(6);
  await dispatch(updateBlockHeightChunk('ETHEREUM', mainnet));
  expect(selectChainById('ETHEREUM')?.block).toEqual({
    'eip155:1': { latest: 6 },
    'eip155:137': { latest: 9 },
  });
  expect(getBlockNumber.mock.lastCall?.[0].url).toBe('https://mainnet');
});

test('the height is asked of the network that is named', async () => {
  getBlockNumber.mockResolvedValue(1);
  await dispatch(updateBlockHeightChunk('ETHEREUM', polygon));
  await dispatch(updateBlockHeightChunk('BITCOIN', bitcoin));
  // Ethereum's reader passes a client that carries the URL, Bitcoin's passes the bare URL, so both
  // forms are reduced to a string.
  expect(getBlockNumber.mock.calls.map(([node]) => node.url ?? node)).toEqual([
    'https://polygon',
    'https://bitcoin',
  ]);

  dispatch(createTx({ id: 't', txHash: 't', chainType: 'BITCOIN' }));
  expect([selectChainByTx('t')?.name, selectChainByTx('gone')]).toEqual(['BTC', null]);
});
