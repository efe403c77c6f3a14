/*
 * Tests the numbers behind the balance chart, the address of the page that sells a token, and the
 * paging of useAssetHistory. The paging tests replace requestPage and insertTxs with mocks, so a
 * test decides what each page holds and when it arrives. They then read the place passed to the
 * last request to see where the hook goes on.
 */
import { act, renderHook } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { joinDays, parseKData } from '@/features/Common/chart/balanceHistory';
import { getOtcUrl } from '@/features/sheets/exchangeEntry/exchangeEntries';
import type { AssetTokenRecord } from '@/store/models/types';
import type { TxFilter } from '@/store/transactions/transactions';
import type { Tx } from '@/store/transactions/txRecord';
import type { AssetAccount } from './assetHistory';
import { useAssetHistory } from './useAssetHistory';

/**
 * Calls of vi.mock are moved above the imports, so what their factories use has to come from
 * vi.hoisted.
 */
const app = vi.hoisted(() => ({ requestPage: vi.fn(), insertTxs: vi.fn() }));
// With pages of two, a single record makes a short page.
vi.mock('./assetHistory', () => ({ PAGE_SIZE: 2, requestPage: app.requestPage }));
vi.mock('@/wallet/transactions/history', () => app);
vi.mock('@/wallet/trackers/chainRecords', () => ({ selectChainById: () => null }));

beforeEach(() => void vi.clearAllMocks());

const price = (timestamp: number, amount: number) => ({ timestamp, price: amount });
const days = (...balances: number[]) => balances.map((balance) => ({ balance }));

// The last balance gives way to the current one, 3, so days(1, 2) at prices 10 and 20 is worth 10
// * 1 and 20 * 3. Prices may come in either order, and surplus balances fall away at the old end,
// as the 9 does. Too few balances give no values at all.
test.each([
  ['as many of both', [price(2, 20), price(1, 10)], days(1, 2), [10, 60]],
  ['the oldest balances have no price', [price(1, 10), price(2, 20)], days(9, 1, 2), [10, 60]],
  ['prices without balances', [price(1, 10), price(2, 20)], days(1), []],
  ['no prices yet', undefined, days(1, 2), []],
  ['no balances yet', [price(1, 10)], undefined, []],
])('the value of each day: %s', (_case, prices, balances, values) => {
  const joined = joinDays({ prices, balances }, { balance: 3, price: 20 });
  expect(parseKData(joined.prices, joined.balances).map(({ value }) => value)).toEqual(values);
  if (balances) expect(joined.balances.at(-1)?.balance).toBe(3);
});

// A current price of 0 overrides the prices received for the past.
test('test coins have never been worth anything', () => {
  const received = { prices: [price(1, 10), price(2, 20)], balances: days(1, 2) };
  expect(joinDays(received, { price: 0 }).prices.map((day) => day.price)).toEqual([0, 0]);
});

const urls = [
  { language: 'en', url: 'https://en.example' },
  { language: 'zh-CN', url: 'https://zh.example' },
];
// "zh-TW" finds the "zh-CN" page by its language, and "de-DE" takes the page there is. The "&" in
// the last symbol has to become %26, or the rest of it would be read as a second address.
test.each([
  ['zh-TW', urls, 'USDT', 'https://zh.example?address=1a&symbol=USDT&'],
  ['de-DE', urls.slice(1), 'USDT', 'https://zh.example?address=1a&symbol=USDT&'],
  ['en-US', urls, 'X&address=evil#+%', 'https://en.example?address=1a&symbol=X%26address=evil%23%2B%25&'],
])('the page that sells a token: %s %#', (locale, pages, symbol, start) => {
  const token = { symbol, address: '0x1', chainType: 'ETHEREUM' } as AssetTokenRecord;
  const url = getOtcUrl({ urls: pages }, token, '1a', locale);
  expect(url).toBe(`${start}tokenAddress=0x1&locale=${locale}&chainType=ETHEREUM`);
});

const account = { wallet: {}, network: {}, token: { address: '0x1' } } as AssetAccount;

test('each tab reads on from its own last record, and only the newest answer says how', async () => {
  // Holds the resolver of each request in the order asked, so the test can answer them in another
  // order.
  const answers: ((txs: Pick<Tx, 'rowId'>[]) => void)[] = [];
  app.requestPage.mockImplementation(() => new Promise((resolve) => answers.push((txs) => resolve({ txs }))));
  const { result, rerender } = renderHook(({ tab }) => useAssetHistory(account, tab), {
    initialProps: { tab: 'ALL' as TxFilter },
  });
  const answer = (index: number, ...rowIds: number[]) =>
    act(async () => answers[index]?.(rowIds.map((rowId) => ({ rowId }))));
  const askedFrom = () => app.requestPage.mock.lastCall?.[0].place.rowId;

  act(() => void result.current.load('open'));
  await answer(0, 9, 8);
  rerender({ tab: 'SEND' });
  // "SEND" has no request of its own yet, so it goes on from 8, the last record of "ALL". Its one
  // record is a short page and ends this tab alone.
  act(() => result.current.loadMore());
  expect(askedFrom()).toBe(8);
  await answer(1, 3);
  expect(result.current.isEnd).toBe(true);

  rerender({ tab: 'ALL' });
  expect(result.current.isEnd).toBe(false);
  act(() => result.current.loadMore());
  expect(askedFrom()).toBe(8);
  // Request 2 is still open when the pull sends request 3, and the answers arrive the other way
  // round. The next request starts from 9, the end of the pull, and not from 6, the end of the
  // late answer.
  act(() => void result.current.load('pull'));
  await answer(3, 10, 9);
  await answer(2, 7, 6);
  act(() => result.current.loadMore());
  expect(askedFrom()).toBe(9);
  // Four answers came in, and the records of the late one are stored too.
  expect(app.insertTxs).toHaveBeenCalledTimes(4);
});

// The failed load doesn't reject, and it leaves the place at page 0, so loadMore repeats the first
// page instead of skipping to the second.
test('after a failure the history begins with its first page', async () => {
  app.requestPage.mockRejectedValueOnce(new Error('offline')).mockResolvedValue({ txs: [] });
  const { result } = renderHook(() => useAssetHistory(account, 'ALL'));
  await act(() => result.current.load('open'));
  await act(async () => result.current.loadMore());
  expect(app.requestPage.mock.lastCall?.[0].place.pageIndex).toBe(0);
});

// One record is fewer than PAGE_SIZE, yet the fingerprint keeps the history open. The second page
// has neither a full count nor a fingerprint, and so ends it.
test('a short page that names the next one is not the last', async () => {
  const pages = [{ txs: [{}], fingerprint: 'second' }, { txs: [{}] }];
  app.requestPage.mockImplementation(async () => pages.shift());
  const { result } = renderHook(() => useAssetHistory(account, 'ALL'));
  await act(() => result.current.load('open'));
  expect(result.current.isEnd).toBe(false);
  await act(async () => result.current.loadMore());
  expect(app.requestPage.mock.lastCall?.[0].place).toMatchObject({ pageIndex: 1, fingerprint: 'second' });
  expect(result.current.isEnd).toBe(true);
});
