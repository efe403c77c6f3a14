import { act, renderHook } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import type { OrderRecord } from '@/services/exchange/types';
import { makeRootReducer } from '@/store/rootReducer';
import { bindTestStore } from '@/store/testStore';
import { formatRecordRate, splitCharge, type TradeRecord } from './recordFees';
import { useOrderHistory } from './useOrderHistory';

interface Request {
  page: number;
  token?: string;
  resolve: (records: OrderRecord[]) => void;
  reject: (error: Error) => void;
}
const server = vi.hoisted(() => ({ requests: [] as Request[], alerts: [] as unknown[] }));

vi.mock('@/services/exchange/quandrelApi', () => {
  const ask = (query: { page: number; token?: string }) =>
    new Promise((resolve, reject) => server.requests.push({ ...query, resolve, reject }));
  return { quandrelApi: { getOrdersHistory: ask, getOrdersHistoryByTradeToken: ask } };
});
vi.mock('@/ui/dialog/showAlert', () => ({
  showAlert: (...texts: unknown[]) => server.alerts.push(texts),
}));

let store: ReturnType<typeof bindTestStore>['store'];
beforeEach(() => {
  Object.assign(server, { requests: [], alerts: [] });
  const reduce = makeRootReducer();
  store = bindTestStore(reduce(undefined, { type: 'start' }), reduce).store;
});

const makeRecords = (from: number, count: number, status = 'success') =>
  Array.from({ length: count }, (_, index) => ({
    executeTxHash: `0xA${from + index}`,
    status,
    timestamp: 1,
  })) as OrderRecord[];

const answer = (index: number, records: OrderRecord[]) =>
  act(async () => server.requests[index]?.resolve(records));
const fail = (index: number) => act(async () => server.requests[index]?.reject(new Error('down')));
const open = (address = '0xme') => renderHook(() => useOrderHistory(address)).result;

test('pages follow each other to the end, and the finished orders of the first one are seen', async () => {
  const list = open();
  await answer(0, [...makeRecords(0, 1, 'pending'), ...makeRecords(1, 19)]);
  expect(store.getState().instantExRecords.quandrelVisited).toEqual(
    makeRecords(1, 19).map(({ executeTxHash }) => executeTxHash.toLowerCase()),
  );
  act(() => {
    list.current.loadMore();
    list.current.loadMore();
  });
  expect(server.requests.map(({ page }) => page)).toEqual([1, 2]);
  await fail(1);
  expect(server.alerts).toEqual([['', 'down']]);

  act(() => list.current.loadMore());
  // A new order has moved the others on.
  await answer(2, makeRecords(19, 3));
  expect(server.requests[2]?.page).toBe(2);
  expect(list.current).toMatchObject({ isEnd: true, isLoading: false });
  expect(list.current.records).toHaveLength(22);
  act(() => list.current.loadMore());
  expect(server.requests).toHaveLength(3);
});

test('orders that were seen stay so when the history of another wallet is opened', async () => {
  open();
  await answer(0, makeRecords(1, 2));
  open('0xother');
  await answer(1, makeRecords(2, 2));
  expect(store.getState().instantExRecords.quandrelVisited).toEqual(['0xa1', '0xa2', '0xa3']);
});

test('a late answer does not replace the chosen token, and a failed choice is taken back', async () => {
  const list = open();
  act(() => list.current.choose('TSD'));
  await answer(1, makeRecords(50, 2));
  await answer(0, makeRecords(0, 20));
  expect(list.current).toMatchObject({ symbol: 'TSD', records: makeRecords(50, 2) });

  act(() => list.current.choose('ETH'));
  expect(list.current.symbol).toBe('ETH');
  await fail(2);
  expect(list.current).toMatchObject({ symbol: 'TSD', records: makeRecords(50, 2) });
  expect(server.alerts).toEqual([]);

  act(() => list.current.choose(''));
  expect(list.current.records).toEqual([]);
  await answer(3, makeRecords(0, 20));
  expect(list.current).toMatchObject({ symbol: '', isEnd: false });
});

const charge = (feeTokenAmountUnit: string, gasFee?: number) => {
  const record = { actualTokenUnit: '0.997', feeTokenAmountUnit, feeDetail: { gasFee } } as TradeRecord;
  return Object.values(splitCharge(record)).map(String);
};

test.each([
  ['is split', '0.003', 20, ['0.003', '0.002', '0.001']],
  ['covers no more than itself', '0.003', 5000, ['0.003', '0.003', '0']],
  ['without a share for miners is the trade fee', '0.003', undefined, ['0.003', '0', '0.003']],
  ['of nothing is nothing', '0', 20, ['0', '0', '0']],
])('a charge %s', (_case, fee, gasFee, parts) => expect(charge(fee, gasFee)).toEqual(parts));

test.each([
  ['0.000000005', '0.000000005'],
  ['0.000000021234', '0.00000002'],
  ['2.5', '2.5'],
])('a rate of %s reads %s', (actualTokenUnit, text) =>
  expect(
    formatRecordRate({ actualTokenUnit, feeTokenAmountUnit: 0, makerTokenAmountUnit: 1 } as TradeRecord),
  ).toBe(text),
);
