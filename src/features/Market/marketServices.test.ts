/*
 * Checks two services against mocked sources: the choice of gas parameters from a list of fee
 * gears, and the refresh of the market screen's news and list. The test store collects the
 * dispatched actions in `actions`, so the second test can tell what was stored and what was
 * skipped.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { captureQuandrelException } from '@/base/errorReporter';
import { getFeeGears } from '@/chains/fees/feeGears';
import { getGasParams } from '@/features/Exchange/rules/exchangeUtils';
import { marketApi } from '@/services/api/market';
import { updateMarketScreenDataAsync } from '@/services/exchange/marketScreenData';
import { quandrelApi } from '@/services/exchange/quandrelApi';
import type { FeeGear } from '@/store/models/types';
import type { RootState } from '@/store/state';
import { bindTestStore } from '@/store/testStore';

vi.mock('@/base/errorReporter', () => ({ captureQuandrelException: vi.fn() }));
vi.mock('@/chains/fees/feeGears', () => ({ getFeeGears: vi.fn() }));
vi.mock('@/services/exchange/quandrelApi', () => ({
  quandrelApi: { getQuandrelNews: vi.fn() },
}));
vi.mock('@/services/api/market', () => ({ marketApi: { getList: vi.fn() } }));

/**
 * The list equals the first mocked answer of `getList`, while the empty news differ from the
 * mocked ones. That is why the first refresh may store news only.
 */
const marketScreenData = { list: [{ id: 1 }], news: [] };
const { actions } = bindTestStore(
  { db: {}, localData: {}, marketScreenData } as unknown as RootState,
  (state) => state,
);

// Calls and actions would otherwise add up over the tests and spoil the exact counts below. The
// array is emptied in place because the store was bound once, outside the hook.
beforeEach(() => {
  vi.clearAllMocks();
  actions.length = 0;
});

const eip1559 = { maxFeePerGas: '9', maxPriorityFeePerGas: '2' };

// In the second row the FAST gear wins though `defaultGear` is 0, which points at the SLOW one.
// Its two EIP-1559 fields are returned without the `gasPrice` of 7 that stands beside them.
test.each<[string, FeeGear[], object]>([
  ['a node', [{ speed: 'AVERAGE', gasPrice: '5' }], { gasPrice: '5' }],
  [
    'the server',
    [
      { speed: 'SLOW', gasPrice: '5', wait: 10 },
      { speed: 'FAST', gasPrice: '7', wait: 1, ...eip1559 },
    ],
    eip1559,
  ],
])('the fastest fee of %s', async (_source, gears, fee) => {
  vi.mocked(getFeeGears).mockResolvedValue({ gears, defaultGear: 0 });
  expect(await getGasParams({ chainType: 'ETHEREUM' }, 1)).toEqual(fee);
});

test('only what has changed is stored, and a failure is reported', async () => {
  const items = [{ title: 'News', url: 'https://news.test' }];
  vi.mocked(quandrelApi.getQuandrelNews).mockResolvedValueOnce({ items });
  vi.mocked(marketApi.getList).mockResolvedValueOnce([{ id: 1 }]);
  await updateMarketScreenDataAsync();
  expect(actions).toEqual([{ type: 'UPDATE_MARKET_QUANDREL_NEWS', payload: items }]);

  const failure = new Error('offline');
  // The two requests are independent: failing news are reported, yet the list is still stored. An
  // empty list counts as a change from `[{ id: 1 }]`.
  vi.mocked(quandrelApi.getQuandrelNews).mockRejectedValueOnce(failure);
  vi.mocked(marketApi.getList).mockResolvedValueOnce([]);
  await updateMarketScreenDataAsync();
  expect(captureQuandrelException).toHaveBeenCalledExactlyOnceWith(failure);
  expect(actions.at(-1)).toEqual({ type: 'UPDATE_MARKET_SCREEN_DATA_LIST', payload: [] });
});
