/*
 * Tests the pair memory and the queries on it together, with the market service and the store
 * mocked. The memory lives in a module variable, so both modules are imported afresh before each
 * test and reached through `memory` and `queries`. Most tests first fill the memory with
 * `remember` and then compare the ids that a query returns, in order.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { WETH } from '@/features/Exchange/rules/pairRules';
import { marketApi, type TradingPair } from '@/services/api/market';
import { dispatch } from '@/store/storeAccessor';
import type * as Memory from './pairMemory';
import type * as Queries from './pairQueries';

vi.mock('@/store/storeAccessor', () => ({ storeAccessor: {}, dispatch: vi.fn() }));
vi.mock('@/store/localData/globalSelectors', () => ({ selectEnv: () => 'STAGING' }));
// Replaces the store's selectors by plain functions that need no state and compute anew on each
// call.
vi.mock('@/store/selectors', () => ({
  newSelector: (input: () => unknown, select: (value: unknown) => unknown) => () => select(input()),
}));
// The held token is written in lower case and the pair below has 'HELD', so the test also shows
// that the match ignores case.
vi.mock('@/store/tokens/tokenSelectors', () => ({ selectAllAssetTokens: () => [{ symbol: 'held' }] }));
vi.mock('@/services/api/market', () => ({ marketApi: { getPairList: vi.fn(), getTickerList: vi.fn() } }));

const getPairList = vi.mocked(marketApi.getPairList);
const getTickerList = vi.mocked(marketApi.getTickerList);

const tokenOf = (symbol: string, contractAddress = `0x${symbol}`) => ({
  symbol,
  contractAddress,
  decimal: 18,
});
/**
 * By default a pair belongs to the own venue, is fully enabled and is quoted in ether; a test
 * names only what differs.
 */
const pairOf = (id: number | string, fields: Partial<TradingPair> = {}): TradingPair => ({
  id,
  base: tokenOf('AAA'),
  quote: tokenOf('ETH', ADDRESS_ETH),
  market: 'Quandrel',
  marketEnabled: true,
  tradingEnabled: true,
  ...fields,
});

let memory: typeof Memory;
let queries: typeof Queries;

// Resetting the modules empties the pair memory. The imports have to come after it, and the texts
// are switched to their keys in the same fresh set of modules that the queries will use.
beforeEach(async () => {
  vi.resetAllMocks();
  vi.resetModules();
  (await import('@/i18n/testTexts')).showKeys();
  memory = await import('./pairMemory');
  queries = await import('./pairQueries');
});

/**
 * Works only while the memory is empty; otherwise the service isn't asked and the prepared answer
 * stays unused.
 */
async function remember(...pairs: TradingPair[]) {
  getPairList.mockResolvedValueOnce(pairs);
  await memory.getAndSetPairsToMemoryAsync();
}

const idsOf = (pairs: TradingPair[]) => pairs.map(({ id }) => id);

test('the market is asked for its pairs until it names some', async () => {
  // Neither a failure nor an empty list fills the memory, so the first two calls each reach the
  // service.
  getPairList.mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce([]);
  expect(await memory.getQuandrelTradingPairsAsync()).toEqual([]);
  expect(await memory.getQuandrelTradingPairsAsync()).toEqual([]);
  expect(getTickerList).not.toHaveBeenCalled();

  // The second pair has no tokens and is dropped on reading. The load after it finds a filled
  // memory, which keeps the count at three requests.
  await remember(pairOf(1), { id: 2 } as TradingPair);
  await memory.getAndSetPairsToMemoryAsync();
  expect(getPairList).toHaveBeenCalledTimes(3);
  expect(idsOf(memory.getPairsFromMemory())).toEqual([1]);
});

test('tickers come in requests of 300 pairs, of which one may fail', async () => {
  await remember(...Array.from({ length: 600 }, (_, id) => pairOf(String(id), { price: 5 })));
  // The first 300 pairs get no tickers. The others get a rate and an undefined price, which
  // mustn't replace the 5 they have.
  getTickerList
    .mockRejectedValueOnce(new Error('offline'))
    .mockImplementationOnce(async (ids) => ids.map((id) => ({ id: Number(id), rate: 2, price: undefined })));
  const pairs = await memory.getQuandrelTradingPairsAsync();

  expect(getTickerList.mock.calls.map(([ids]) => ids.length)).toEqual([300, 300]);
  // Index 299 is the last pair of the failed request, and 300 the first of the answered one.
  expect([pairs[299], pairs[300]]).toMatchObject([{ price: 5 }, { price: 5, rate: 2 }]);
  expect(pairs[299]).not.toHaveProperty('rate');
  expect(memory.getPairsFromMemory()).toEqual(pairs);
});

test('new pairs of the own venue and of held tokens join those that the user keeps', () => {
  const pairs = [
    pairOf(1, { market: 'Other', anchored: true, base: tokenOf('HELD') }),
    pairOf('2', { base: tokenOf('B') }),
    pairOf(3),
    pairOf(4),
    pairOf(5, { market: 'Other' }),
    pairOf(6, { marketEnabled: false }),
  ];
  // The text '5' finds the pair 5, while 6 is disabled and 7 unknown.
  expect(idsOf(queries.getOptionalPairs(pairs, ['5', 6, 7]))).toEqual([5]);
  expect(dispatch).not.toHaveBeenCalled();

  // Pair 4 stays out because the user removed it. Pair 1 is of another venue but joins through its
  // held base token, after those of the own venue.
  expect(idsOf(queries.getOptionalPairs(pairs, ['5', 6, 7], [4], true))).toEqual([5, 3, '2', 1]);
  // The ids 6 and 7 are stored again although they aren't shown, and the joining '2' becomes a
  // number.
  expect(dispatch).toHaveBeenCalledExactlyOnceWith({
    type: 'UPDATE_ADDED_OPTIONAL',
    ids: ['5', 6, 7, 3, 2, 1],
    env: 'STAGING',
  });
});

test('the watchlist is filtered by venue and sorted by change', async () => {
  // Pair 4 isn't among the added ids, so its venue 'Beta' must not turn up among the filter
  // options.
  await remember(
    pairOf(1, { change: '0.1' }),
    pairOf(2, { change: 0.2 }),
    pairOf(3, { market: 'Alpha' }),
    pairOf(4, { market: 'Beta' }),
  );
  const ask = (filterIndex: number, sortType: 'normal' | 'up' | 'down') =>
    queries.getPairsAndOptionsByMarketFilterAndSort({
      optionalAdded: [1, 2, 3],
      marketIndex: '0',
      filterIndex,
      sortType,
    });
  expect(ask(0, 'normal').filterOptions).toEqual(['all', 'Quandrel', 'Alpha', 'cancel']);
  // In this sorting 'down' puts 0.1 before 0.2, the reverse of `sortPairs` in `marketLists`. Pair
  // 3, which has no change, comes first.
  expect(idsOf(ask(0, 'down').pairs)).toEqual([3, 1, 2]);
  expect(idsOf(ask(1, 'up').pairs)).toEqual([2, 1]);
  expect(idsOf(ask(2, 'normal').pairs)).toEqual([3]);
});

test('ether and wrapped ether are one quote at other venues', async () => {
  const wrapped = tokenOf('WETH', WETH[5]?.toLowerCase());
  const [ether, other] = [pairOf(1), pairOf(2, { quote: wrapped, market: 'Other', protocol: '0x' })];
  await remember(ether, other, pairOf(3, { quote: tokenOf('USDT'), protocol: '0x' }));
  // The chain may be given as hexadecimal text or as a number.
  expect(idsOf(queries.getOtherMarketPairs(ether, '0x5'))).toEqual([2]);
  expect(idsOf(queries.getOtherMarketPairs(other, 5))).toEqual([1]);
  // The wrapped token's address is that of chain 5. On chain 1 it isn't wrapped ether, and the
  // symbols ETH and WETH differ.
  expect(queries.getOtherMarketPairs(ether, 1)).toEqual([]);
  // Only pair 3 is both of the own venue and on 0x, so its two tokens are the whole result.
  expect(queries.getTradingEnabled0xTokens().map(({ symbol }) => symbol)).toEqual(['AAA', 'USDT']);
});
