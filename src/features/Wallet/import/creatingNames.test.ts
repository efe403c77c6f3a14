import { beforeEach, expect, it, vi } from 'vitest';
import type { CreatingEosAccount } from '@/store/state';
import type { Tx } from '@/store/transactions/txRecord';
import { updateCreatingNames } from './creatingNames';

const NOW = 10_000;
const app = vi.hoisted(() => ({
  txs: [] as Tx[],
  /** The block of each hash that the node knows. */
  blocks: {} as Record<string, number | null>,
  isOffline: false,
  struck: [] as string[],
  track: vi.fn(),
}));
vi.mock('@/services/analytics/analytics', () => ({ track: app.track }));
vi.mock('@/store/networks/networkSelectors', () => ({ selectDefaultNetworkByChain: () => ({}) }));
vi.mock('@/store/serverTime', () => ({ getTimestamp: () => NOW }));
vi.mock('@/store/storeAccessor', () => ({
  dispatch: ({ accountName }: CreatingEosAccount) => app.struck.push(accountName),
}));
vi.mock('@/store/transactions/txSelectors', () => ({ selectTxsByAddress: () => app.txs }));
vi.mock('@/wallet/senders/ethereumNode', () => ({
  getNodeOf: () => ({
    async getTransaction(hash: string) {
      if (app.isOffline) throw new Error('invalid_connection');
      return hash in app.blocks ? { hash, blockNumber: app.blocks[hash] } : null;
    },
    // Every second has a block.
    getBlockByNumber: async ([timestamp]: [string]) => ({ timestamp }),
  }),
}));

beforeEach(() => {
  Object.assign(app, { txs: [], blocks: {}, isOffline: false, struck: [] });
  vi.clearAllMocks();
});

const enter = (accountName: string, age: number, more: object = {}): CreatingEosAccount => ({
  accountName,
  fileId: 'file',
  payment: 'card',
  timestamp: NOW - age,
  ...more,
});

it('strikes off what is registered or has taken too long', async () => {
  const entries = [enter('alice', 1201), enter('bob', 1201), enter('carol', 1199)];
  const items = [{ accountName: 'Alice', isNew: true }];
  await updateCreatingNames(entries, { items, isComplete: false });
  expect(app.struck).toEqual(['alice']);
  await updateCreatingNames(entries.slice(1), { items, isComplete: true });
  expect(app.struck).toEqual(['alice', 'bob']);
  expect(app.track.mock.calls.map(([, result]) => result)).toEqual([
    { paytype: 'card', is_result: true },
    { paytype: 'card', is_result: false, message: 'time out' },
  ]);
});

const replacement = { txHash: '0xfaster', nonce: 7, direction: 'SEND' } as Tx;

it.each([
  ['waits', { blocks: { '0xpaid': null } }, false],
  ['waits after it was sped up', { txs: [replacement], blocks: { '0xfaster': null } }, false],
  ['lies in a young block', { blocks: { '0xpaid': NOW - 1000 } }, false],
  ['was sped up into a young block', { txs: [replacement], blocks: { '0xfaster': NOW - 1000 } }, false],
  ['lies in an old block', { blocks: { '0xpaid': NOW - 1300 } }, true],
  ['is unknown to the node', { txs: [{ ...replacement, nonce: 8 }], blocks: { '0xfaster': null } }, true],
  ['can not be asked for', { isOffline: true }, false],
])('gives up a registration whose payment %s: %s', async (_, circumstances, isStruck) => {
  Object.assign(app, circumstances);
  const entry = enter('alice', 5000, { txHash: '0xpaid', payer: '0xA11ce', nonce: 7 });
  await updateCreatingNames([entry], { items: [], isComplete: true });
  expect(app.struck).toEqual(isStruck ? ['alice'] : []);
});
