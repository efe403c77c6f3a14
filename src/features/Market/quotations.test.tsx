/*
 * Tests the market's sorting rules and its hooks for lists, charts, pairs and search against a
 * service whose answers the test gives by hand. Each request is recorded in `app.calls` and stays
 * open until `answer` or `fail` settles it. Several tests use this to answer requests in the wrong
 * order and check that a late answer changes nothing. Store and clock are fresh for each test.
 */
import { act, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import type { AppStore } from '@/store/configureStore';
import { globalIsOfflineDb } from '@/store/localData/globalStates';
import { showLocalData } from '@/store/testStore';
import { addToWatchlist, selectExchangeRates } from './exchangePairStore';
import { getMarketCapParams, type Sorting, type SortKey, sortPairs, toNextSorting } from './marketLists';
import type { QuotationRow } from './quotationRow';
import { useKLine } from './useKLine';
import { useMarketLists } from './useMarketLists';
import { useMarketPair } from './useMarketPair';
import { useMarketSearch } from './useMarketSearch';

/**
 * One request to the mocked service, with the two ways to end it.
 */
interface Call {
  method: string;
  query: unknown;
  answer: (value: unknown) => Promise<void>;
  fail: () => Promise<void>;
}

/**
 * Mock factories run before the module's ordinary constants are set, so what they use has to be
 * hoisted with them.
 */
const app = vi.hoisted(() => ({ calls: [] as Call[], warn: vi.fn() }));

vi.mock('@/services/api/market', () => ({
  marketApi: new Proxy(
    {},
    {
      // Reading any property gives a recording function, so the methods of the service needn't be
      // listed.
      get: (_, method: string) => (query: unknown) =>
        new Promise((resolve, reject) => {
          app.calls.push({
            method,
            query,
            // `act` makes React apply the updates that follow the answer before the test goes on.
            answer: (value) => act(async () => resolve(value)),
            fail: () => act(async () => reject(new Error('offline'))),
          });
        }),
    },
  ),
}));
vi.mock('@/ui', () => ({ Toast: { warning: app.warn } }));

let store: AppStore;
/**
 * Reads `store` on rendering, and so gets the one made for the current test.
 */
const wrapper = ({ children }: { children: ReactNode }) => <Provider store={store}>{children}</Provider>;

beforeEach(() => {
  vi.useFakeTimers();
  app.calls.length = 0;
  app.warn.mockClear();
  store = startStore();
});
afterEach(() => void vi.useRealTimers());

/**
 * The asynchronous variant also lets pending promises continue between the timers.
 */
const wait = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));

/** The calls of a method, oldest first. */
const callsOf = (method: string) => app.calls.filter((call) => call.method === method);
/**
 * Throws with the name of the method, which tells more than a failed access to `undefined` would.
 */
const lastCall = (method: string): Call => {
  const call = callsOf(method).at(-1);
  if (!call) throw new Error(`${method} was not called`);
  return call;
};

/**
 * Without a rate the price counts as dollars, and fields not given here become absent in the row.
 */
const asset = (slug: string) => ({ slug, symbol: slug.toUpperCase(), usd: 2 });
const idsOf = (rows: QuotationRow[]) => rows.map(({ id }) => id);

const row = (id: string, fields: Partial<QuotationRow>) => ({ id, ...fields }) as QuotationRow;

it('sorts by a column down, up and not at all', () => {
  // The row 'b' has no price and sorts as 0: down gives 3, 2, 0, which is 'cab', up gives 'bac',
  // and the third press restores the original order.
  const rows = [row('a', { price: 2 }), row('b', {}), row('c', { price: 3 })];
  let sorting: Sorting = { sortType: 'normal' };
  const press = (key: SortKey) => {
    sorting = toNextSorting(sorting, key);
    return idsOf(sortPairs(rows, sorting)).join('');
  };
  expect([press('price'), press('price'), press('price')]).toEqual(['cab', 'bac', 'abc']);
  // This press sets the price to 'down'. Changing to another column starts with 'down' again
  // instead of moving on to 'up'.
  press('price');
  press('change');
  expect(sorting).toEqual({ sortKey: 'change', sortType: 'down' });
  // The sorting worked on copies, so the source still has its order to return to.
  expect(idsOf(rows)).toEqual(['a', 'b', 'c']);
});

it('asks for as many rows as are shown, in their order', () => {
  expect(getMarketCapParams('price', 'up', 0, 20)).toEqual({
    page: 0,
    size: 20,
    orderBy: { attr: 'price', isAsc: true },
  });
  // Without a chosen column the largest market capitalization comes first.
  expect(getMarketCapParams(undefined, 'normal').orderBy).toEqual({ attr: 'market_cap_usd', isAsc: false });
});

it('each load replaces the rows of its list; only the latest one counts, and a failed one changes nothing', async () => {
  const { result } = renderHook(useMarketLists, { wrapper });
  // Only the euro survives: 'much' is no number, and a rate has to be above zero.
  await lastCall('getExchangeRate').answer({ EUR: 0.9, CNY: 'much', JPY: -1 });
  expect(selectExchangeRates()).toEqual({ EUR: 0.9 });
  await lastCall('getPairPrice').answer([]);
  // The repeated 'btc' is merged into one row, and the entry without a slug is dropped.
  await lastCall('getMarketCap').answer({ data: [asset('btc'), asset('eth'), asset('btc'), { usd: 5 }] });
  // A failed load ends the start as well, otherwise the screen would wait forever for this list.
  await lastCall('getDeFi').fail();
  expect(result.current.isStarting).toBe(false);
  expect(idsOf(result.current.marketCap.rows)).toEqual(['btc', 'eth']);

  act(() => void result.current.marketCap.load(true));
  act(() => void result.current.marketCap.load(true));
  // The first call belongs to the start and is skipped. The newer of the two reloads is answered
  // first, so the older answer arrives late and has to be ignored.
  const [, older, newer] = callsOf('getMarketCap');
  await newer?.answer({ data: [asset('eth')] });
  await older?.answer({ data: [asset('old')] });
  expect(idsOf(result.current.marketCap.rows)).toEqual(['eth']);

  act(() => void result.current.marketCap.load(true));
  expect(result.current.marketCap.isRefreshing).toBe(true);
  // The failure ends the refreshing but leaves the rows of the last good answer.
  await lastCall('getMarketCap').fail();
  expect(result.current.marketCap).toMatchObject({ isRefreshing: false, rows: [{ id: 'eth' }] });
});

it('what could not be loaded without a connection is loaded with it', async () => {
  const setOffline = (isOffline: boolean) => act(() => showLocalData(globalIsOfflineDb, isOffline));
  setOffline(true);
  const { result } = renderHook(useMarketLists, { wrapper });
  // Offline, nothing is requested, and the hook doesn't claim to be starting either.
  expect([result.current.isStarting, app.calls.length]).toEqual([false, 0]);
  setOffline(false);
  // The change of connection alone triggers the loading. At first only rates and watchlist prices
  // are asked for.
  expect(app.calls.map(({ method }) => method)).toEqual(['getExchangeRate', 'getPairPrice']);
});

it('a star is followed by new prices at once', async () => {
  const { result } = renderHook(useMarketLists, { wrapper });
  act(() => void store.dispatch(addToWatchlist('kraken_eth_usdt')));
  // The older request dates from before the star, and its empty answer must not remove the new row
  // when it comes last.
  const [older, newer] = callsOf('getPairPrice');
  expect(newer?.query).toEqual(['kraken_eth_usdt']);
  await newer?.answer([{ slug: 'kraken_eth_usdt', price: 3 }]);
  await older?.answer([]);
  // The answer has no symbol, so tokens and venue can only come from the slug.
  expect(result.current.watchlist.rows).toMatchObject([
    { tokenIn: 'ETH', tokenOut: 'USDT', market: 'Kraken' },
  ]);
});

const point = (slug: string) => ({ timestamp: 1, slug, USD: 5 });

it('a chart keeps its interval until another one has loaded, and shows no late answer', async () => {
  const { result } = renderHook(() => useKLine('eth'));
  // By this time the first request has to be out, or `lastCall` would throw.
  await wait(350);
  await lastCall('getKLine').answer([point('day')]);
  expect(result.current).toMatchObject({ interval: '1d', isLoading: false });

  act(() => void result.current.load('7d'));
  await lastCall('getKLine').fail();
  // The interval goes on naming the chart that is shown, not the one that failed to load.
  expect(result.current).toMatchObject({ interval: '1d', hasFailed: true });
  expect(app.warn).toHaveBeenCalledTimes(1);
  act(() => result.current.retry());
  // The step of 15 minutes belongs to '1d', so the retry reloads the interval on show; '7d' would
  // have asked for '1h'.
  expect(lastCall('getKLine').query).toMatchObject({ interval: '15m' });

  act(() => void result.current.load('all'));
  // The retry is still open and becomes the late request here.
  const [late, all] = callsOf('getKLine').slice(-2);
  // 'all' has no length and starts at 0. In the query `interval` means the step between points,
  // which is one day.
  expect(all?.query).toMatchObject({ start: 0, interval: '1d' });
  await all?.answer([point('all')]);
  await late?.answer([point('late')]);
  expect(result.current).toMatchObject({ interval: 'all', points: [{ slug: 'all' }], hasFailed: false });

  // What runs in the background leaves the chart alone when it fails.
  act(() => void result.current.load('all', true));
  // The second argument marks a load in the background, which shows no loading state.
  expect(result.current.isLoading).toBe(false);
  await lastCall('getKLine').fail();
  expect(result.current).toMatchObject({ points: [{ slug: 'all' }], hasFailed: false });
  // The single warning is still the one from the failed '7d'.
  expect(app.warn).toHaveBeenCalledTimes(1);
});

it('finds a token by its symbol, and the other markets by their volume', async () => {
  const { result } = renderHook(() => useMarketPair({ symbol: 'eth' }));
  // The exact symbol wins over the first result: 'WETH' contains the text but isn't chosen. Upper
  // and lower case don't matter.
  await lastCall('searchPair').answer({ data: [{ ...asset('weth'), symbol: 'WETH' }, asset('eth')] });
  expect(result.current.pair).toMatchObject({ id: 'eth', tokenIn: 'ETH' });

  act(() => void result.current.loadRelatedPairs());
  // The null is no slug and is left out of the price request that follows.
  await lastCall('getRelatedPairs').answer(['eth', 'a_eth_usdt', 'b_eth_usdt', null]);
  expect(lastCall('getPairPrice').query).toEqual(['eth', 'a_eth_usdt', 'b_eth_usdt']);
  // The index serves as the volume, so 'b_eth_usdt' has the highest with 2.
  const prices = ['eth', 'a_eth_usdt', 'b_eth_usdt'].map((slug, qv) => ({ slug, qv }));
  await lastCall('getPairPrice').answer(prices);
  // The token's own row is removed, and the rest run from the highest volume down.
  expect(idsOf(result.current.relatedPairs)).toEqual(['b_eth_usdt', 'a_eth_usdt']);
});

it('a search shows what belongs to the latest text, and after a failure what it had', async () => {
  const { result } = renderHook(useMarketSearch);
  const type = (text: string) => act(() => void result.current.type(text));
  type('et');
  type('eth ');
  const [older, newer] = callsOf('searchPair');
  // The text is trimmed and put in upper case for the request.
  expect(newer?.query).toBe('ETH');
  await newer?.answer({ data: [asset('eth')] });
  // This answer belongs to 'et', which is no longer the latest text.
  await older?.answer({ data: [asset('old')] });
  type('ethe');
  expect(result.current.isSearching).toBe(true);
  await lastCall('searchPair').fail();
  // A blank text ends the searching without a request, hence three calls in all. The keyword keeps
  // the space as typed, and the results of 'ETH' remain.
  type(' ');
  expect(result.current).toMatchObject({ keyword: ' ', isSearching: false, results: [{ id: 'eth' }] });
  expect(callsOf('searchPair')).toHaveLength(3);
});

it('knows a pair of the exchange by the name that the market service gives it', () => {
  const token = { contractAddress: '0x', decimal: 18 };
  const pair = {
    id: 7,
    market: 'Quandrel',
    base: { ...token, symbol: 'ETH' },
    quote: { ...token, symbol: 'USDT' },
  };
  // The exchange's id 7 plays no part: the name is built from venue and symbols in lower case, and
  // the row is there before any answer.
  const { result } = renderHook(() => useMarketPair({ pair }));
  expect(result.current.pair).toMatchObject({ id: 'quandrel_eth_usdt', tokenIn: 'ETH', tokenOut: 'USDT' });
});
