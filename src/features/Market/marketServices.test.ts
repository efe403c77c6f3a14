import { beforeEach, expect, test, vi } from 'vitest';
import { captureQuandrelException } from '@/base/errorReporter';
import { getFeeGears } from '@/chains/fees/feeGears';
import { quandrelApi } from '@/features/ExchangeOrders/service/quandrelApi';
import { marketApi } from '@/services/api/market';
import type { FeeGear } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { getGasParams } from './exchangeUtils';
import { updateMarketScreenDataAsync } from './marketScreenData';

vi.mock('@/base/errorReporter', () => ({ captureQuandrelException: vi.fn() }));
vi.mock('@/chains/fees/feeGears', () => ({ getFeeGears: vi.fn() }));
vi.mock('@/features/ExchangeOrders/service/quandrelApi', () => ({
  quandrelApi: { getQuandrelNews: vi.fn() },
}));
vi.mock('@/services/api/market', () => ({ marketApi: { getList: vi.fn() } }));
vi.mock('@/store/networks/selectNetwork', () => ({}));
vi.mock('@/store/tokens/tokenSelectors', () => ({}));
vi.mock('@/store/wallets/walletSelectors', () => ({}));
vi.mock('@/store/storeAccessor', () => ({ dispatch: vi.fn() }));
vi.mock('@/store/selectors', () => ({
  newSelector: (_input: unknown, select: (state: object) => unknown) => () =>
    select({ list: [{ id: 1 }], news: [] }),
}));

beforeEach(() => void vi.clearAllMocks());

const eip1559 = { maxFeePerGas: '9', maxPriorityFeePerGas: '2' };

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
  expect(dispatch).toHaveBeenCalledExactlyOnceWith({ type: 'UPDATE_MARKET_QUANDREL_NEWS', payload: items });

  const failure = new Error('offline');
  vi.mocked(quandrelApi.getQuandrelNews).mockRejectedValueOnce(failure);
  vi.mocked(marketApi.getList).mockResolvedValueOnce([]);
  await updateMarketScreenDataAsync();
  expect(captureQuandrelException).toHaveBeenCalledExactlyOnceWith(failure);
  expect(dispatch).toHaveBeenLastCalledWith({ type: 'UPDATE_MARKET_SCREEN_DATA_LIST', payload: [] });
});
