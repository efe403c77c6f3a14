import { afterEach, beforeEach, expect, test } from 'vitest';
import { startServer } from '@/services/http/testServer';
import { dispatch } from '@/store/storeAccessor';
import type { HistoryTx } from '@/store/transactions/historyTx';
import { createTx } from '@/store/transactions/transactions';
import type { Tx } from '@/store/transactions/txRecord';
import { selectAllTxs } from '@/store/transactions/txSelectors';
import { ALICE, BOB, mainnet, startWalletStore } from '@/store/wallets/testStore';
import { acceptPage, addReceipts, keepNewest, withoutEarlier } from './accountRecords';
import { toListedTx } from './historyRecords';

/** What the node has in blocks, by hash. */
let mined: Record<string, { from: string; nonce: string; status: string }> = {};
let node: Awaited<ReturnType<typeof startServer>>;

beforeEach(async () => {
  mined = {};
  node = await startServer(({ body }) => {
    const { id, params } = body as { id: number; params: string[] };
    const tx = mined[String(params?.[0])];
    return {
      body: { id, result: tx ? { ...tx, hash: params[0], blockNumber: '0x9', gasUsed: '0x1' } : null },
    };
  });
  const network = { ...mainnet, selectedRpc: node.url, rpcUrlObjs: [{ url: node.url }] };
  startWalletStore([network]);
});
afterEach(() => node.stop());

const make = (txHash: string, fields: Partial<HistoryTx>): HistoryTx => ({
  ...{ txHash, caip2: 'eip155:1', walletAddress: ALICE, tokenAddress: null, txFrom: ALICE },
  ...{ nonce: 7, timestamp: 1_700_000_000, ...fields },
});

const account = { wallet: { address: ALICE }, network: mainnet };
const readRows = () =>
  selectAllTxs()
    .map(({ txHash, status }) => `${txHash} ${status}`)
    .sort();

const inBlock = (status: string, nonce = 7, from = ALICE.toLowerCase()) => ({
  ...{ from, nonce: `0x${nonce.toString(16)}`, status },
});

test.each<[string, string, string, typeof mined, string[]]>([
  ['another one took its nonce', '0xb', 'SUCCESS', {}, ['0xa PENDING', '0xb SUCCESS']],
  ['another one took its nonce, rightly', '0xb', 'SUCCESS', { '0xb': inBlock('0x1') }, ['0xb SUCCESS']],
  [
    'one of another nonce took its place',
    '0xb',
    'SUCCESS',
    { '0xb': inBlock('0x1', 6) },
    ['0xa PENDING', '0xb SUCCESS'],
  ],
  [
    "a stranger's took its nonce",
    '0xb',
    'SUCCESS',
    { '0xb': inBlock('0x1', 7, BOB) },
    ['0xa PENDING', '0xb SUCCESS'],
  ],
  ['it failed', '0xa', 'FAILED', {}, ['0xa PENDING']],
  ['it failed, rightly', '0xa', 'FAILED', { '0xa': inBlock('0x0') }, ['0xa FAILED']],
  ['it failed, though it was paid', '0xa', 'FAILED', { '0xa': inBlock('0x1') }, ['0xa SUCCESS']],
])('of a payment that waits the service says that %s', async (_, txHash, status, blocks, expected) => {
  mined = blocks;
  const waiting = make('0xa', { status: 'PENDING', isLocal: true, rawTx: '0x', chainType: 'ETHEREUM' });
  dispatch(createTx(waiting as Tx));
  acceptPage(account, await addReceipts(account, [make(txHash, { status })]), true);
  expect(readRows()).toEqual(expected);
});

test('the phone remembers whom it has paid, also when many others have come since', () => {
  const paid = { nonce: 99, status: 'SUCCESS', target: BOB, timestamp: 1_600_000_000, isPaymentRead: true };
  dispatch(createTx(make('0xa', paid) as Tx));
  const page = Array.from({ length: 15 }, (_, index) =>
    make(`0xb${index}`, { nonce: index, status: 'SUCCESS' }),
  );
  const later = acceptPage(account, page, true);
  keepNewest(account, later);
  const rows = (selectAllTxs() as HistoryTx[]).map(toListedTx);
  expect(rows).toHaveLength(16);
  // It shows on its own page.
  for (const reached of [undefined, 1_700_000_000]) expect(withoutEarlier(rows, reached)).toHaveLength(15);
  expect(acceptPage(account, [make('0xa', { ...paid, target: ALICE })], false)).toEqual([]);
  expect(selectAllTxs().find(({ txHash }) => txHash === '0xa')?.target).toBe(BOB);
  expect(withoutEarlier(rows, 1_600_000_000)).toHaveLength(16);
});

test('a paid payment stays although the service leaves it out, others of its kind go', () => {
  const paid = make('0xa', { status: 'SUCCESS', hasReceipt: true });
  dispatch(createTx([paid, make('0xb', { status: 'SUCCESS' })] as Tx[]));
  const others = [1, -1].map((age) =>
    make(`0xc${age}`, { nonce: 9 + age, timestamp: 1_700_000_000 - age, status: 'SUCCESS' }),
  );
  acceptPage(account, others, true);
  expect(readRows()).toEqual(['0xa SUCCESS', '0xc-1 SUCCESS', '0xc1 SUCCESS']);
});
