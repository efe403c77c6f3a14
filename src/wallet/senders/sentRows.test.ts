/*
 * Checks that the notes of sent payments bring rows back correctly after an app has ended. The end
 * is imitated by starting a fresh store while the map behind the mocked storage keeps its entries,
 * so whatever restoreSentRows recovers can come only from those notes or from a row that the test
 * dispatches itself.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { dispatch } from '@/store/storeAccessor';
import { createTx } from '@/store/transactions/transactions';
import type { Tx } from '@/store/transactions/txRecord';
import { selectAllTxs, selectTxById } from '@/store/transactions/txSelectors';
import { startWalletStore } from '@/store/wallets/testStore';
import { dropRow, keepRow, markAsTaken, restoreSentRows } from './sentRows';

const device = vi.hoisted(() => ({ entries: new Map<string, string>() }));
const { entries } = device;

vi.mock('@/platform/keyValueStorage', () => ({
  keyValueStorage: {
    setItem: async (key: string, text: string) => void device.entries.set(key, text),
    removeItem: async (key: string) => void device.entries.delete(key),
    getAllKeys: async () => [...device.entries.keys()],
    // A missing key yields null, which readNote takes as no note at all, unlike the text "null"
    // that stands for a refused payment.
    multiGet: async (keys: string[]) => keys.map((key) => [key, device.entries.get(key) ?? null]),
  },
}));
vi.mock('@/base/errorReporter', () => ({ captureException: vi.fn(), doNothing: () => {} }));

const payment: Tx = {
  chainType: 'ETHEREUM',
  chainId: 1,
  txHash: '0x1',
  direction: 'SEND',
  status: 'PENDING',
  rawTx: '0xsigned',
};

beforeEach(() => {
  vi.useFakeTimers();
  startWalletStore([]);
  entries.clear();
});
afterEach(() => vi.useRealTimers());

test.each([
  ['waits for the answer', 'nothing', 'UNSUBMIT'],
  ['waits for the answer', 'PENDING', 'UNSUBMIT'],
  ['waits for the answer', 'CONFIRMING', 'CONFIRMING'],
  ['was taken', 'nothing', 'PENDING'],
  ['was taken', 'PENDING', 'PENDING'],
  ['was refused', 'nothing', undefined],
  ['was refused', 'PENDING', undefined],
])('an app ends while a payment %s and its store has written %s', async (state, written, status) => {
  const { id } = await keepRow(payment, 'UNSUBMIT');
  // Not awaited: the note reaches the map before this call returns, because nothing in its path
  // waits before setItem.
  if (state === 'was taken') markAsTaken(id);
  if (state === 'was refused') await dropRow(id);

  startWalletStore([]);
  if (written !== 'nothing') dispatch(createTx({ ...payment, id, status: written }));
  await restoreSentRows();
  expect(selectTxById(id)?.status).toBe(status);
});

// The first note is due to go at 30 s. Dropping and keeping the row again at 20 s moves that to 50
// s, so the entry is still there at 40 s and gone at 60 s.
test('a note outlives the attempt that was made before, and not the store’s own record for long', async () => {
  const first = await keepRow(payment);
  await vi.advanceTimersByTimeAsync(20_000);
  await dropRow(first.id);
  expect(await keepRow(payment)).toEqual({ ...first, isOld: false });
  await vi.advanceTimersByTimeAsync(20_000);
  expect(entries.size).toBe(1);
  await vi.advanceTimersByTimeAsync(20_000);
  expect(entries.size).toBe(0);
});

test('a note that cannot be read holds back no other', async () => {
  await keepRow(payment);
  await keepRow({ ...payment, txHash: '0x2' });
  // The map keeps insertion order, so the broken text replaces the note of 0x1 and the one of 0x2
  // must still be restored.
  entries.set([...entries.keys()][0] ?? '', '{');
  startWalletStore([]);
  await restoreSentRows();
  expect(selectAllTxs().map(({ txHash }) => txHash)).toEqual(['0x2']);
});
