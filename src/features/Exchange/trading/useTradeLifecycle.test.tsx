import { act, cleanup, render } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { eventBus } from '@/base/eventBus';
import { createTrade, type Trade, TradeProvider } from './trade';
import { useTradeLifecycle } from './useTradeLifecycle';

const app = vi.hoisted(() => ({
  asks: [] as unknown[],
  isOffline: false,
  trader: { currentWallet: { address: '0x1', chainType: 'ETHEREUM' }, chainId: 5, isSupportedNetwork: true },
  channel: {
    connected: true,
    activate: vi.fn(),
    deactivate: vi.fn(),
    unSubscribeAll: vi.fn(),
    client: { deactivate: vi.fn() },
  },
  startPrices: vi.fn(),
  stopPrices: vi.fn(),
  loadContracts: vi.fn(),
}));
vi.mock('react-redux', async (load) => ({
  ...(await load<object>()),
  useSelector: (select: () => unknown) => select(),
}));
vi.mock('./trader', () => ({
  getTrader: () => app.trader,
  useTrader: () => app.trader,
  refreshBalances: vi.fn(),
}));
vi.mock('./liveQuote', () => ({
  getQuoteChannel: () => app.channel,
  stopWaitingAsk: vi.fn(),
  updateRateAndPrice: (trade: unknown) => app.asks.push(trade),
}));
vi.mock('./amountInput', () => ({ dismissKeyboard: vi.fn() }));
vi.mock('@/services/exchange/tokens', () => ({
  getInitialMakerTakerTokenBySymbols: () => undefined,
}));
vi.mock('./options', () => ({
  setPayeeInputVisible: (trade: Trade, payeeInputVisible: boolean) => trade.setState({ payeeInputVisible }),
}));
vi.mock('@/ui', () => ({ Toast: { show: vi.fn() } }));
vi.mock('@/base/errorReporter', () => ({ addQuandrelBreadcrumb: vi.fn() }));
vi.mock('@/base/storage', () => ({
  storage: { KEYS: {}, getItem: async () => '1', setItem: async () => undefined },
}));
vi.mock('@/store/deviceSelectors', () => ({ selectIsNewInstalled: () => false }));
vi.mock('@/store/localData/globalSelectors', () => ({ selectIsOffline: () => app.isOffline }));
vi.mock('@/features/Exchange/rules/gasLimits', () => ({ getEstimatedGasLimit: async () => 1 }));
vi.mock('@/features/Exchange/rules/nonceAndGasPrice', () => ({
  intervalUpdateNonceAndGasPrice: app.startPrices,
  stopUpdateNonceAndGasPrice: app.stopPrices,
}));
vi.mock('@/services/exchange/refreshes', () => ({
  updateQuandrelConfig: app.loadContracts,
  updateQuandrelTokens: vi.fn(),
}));
vi.mock('@/services/exchange/quandrelStore', () => ({
  selectExchangeAnswer: () => ({}),
  selectQuandrelApiConfig: () => ({ restful: 'https://a', exchange: 'https://b' }),
  selectQuandrelStore: () => ({ slippageConfig: { min: 0.1, max: 2 } }),
  selectQuandrelSlippageValue: () => 1,
  selectQuandrelTokens: () => [],
}));

beforeEach(() => {
  vi.clearAllMocks();
  app.asks.length = 0;
  app.isOffline = false;
  app.trader = { ...app.trader, isSupportedNetwork: true };
});
afterEach(cleanup);

function Screen({ isOwnScreen }: { isOwnScreen: boolean }) {
  useTradeLifecycle({ isOwnScreen, screenIsVisible: true });
  return null;
}
const draw = (trade: Trade, isOwnScreen = false) => (
  <TradeProvider value={trade}>
    <Screen isOwnScreen={isOwnScreen} />
  </TradeProvider>
);
const open = async (trade: Trade, isOwnScreen = false) => {
  const view = await act(async () => render(draw(trade, isOwnScreen)));
  return { ...view, refresh: () => view.rerender(draw(trade, isOwnScreen)) };
};
const emit = (event: 'MarketTab/blur' | 'MarketTab/focus') => act(async () => void eventBus.emit(event));

/** What the last screen that ran has left behind. */
const isRunning = () => {
  const lastOf = ({ mock }: typeof app.startPrices) => mock.invocationCallOrder.at(-1) ?? 0;
  return {
    prices: lastOf(app.startPrices) > lastOf(app.stopPrices),
    quotes: lastOf(app.channel.activate) > lastOf(app.channel.deactivate),
  };
};
const RUNNING = { prices: true, quotes: true };
const STOPPED = { prices: false, quotes: false };

test('runs while the tab shows, and leaves nothing behind', async () => {
  const trade = createTrade({ payeeInputVisible: true });
  const { unmount } = await open(trade);
  expect(isRunning()).toEqual(RUNNING);
  await emit('MarketTab/blur');
  expect(isRunning()).toEqual(STOPPED);
  expect(trade.getState().payeeInputVisible).toBe(false);
  await emit('MarketTab/focus');
  expect(isRunning()).toEqual(RUNNING);
  // Until they are known.
  expect(app.loadContracts).toHaveBeenCalledTimes(2);

  unmount();
  expect(isRunning()).toEqual(STOPPED);
  expect(eventBus.eventNames()).toEqual([]);
});

test('a screen of its own takes over from the tab below it, and gives back', async () => {
  const [tab, own] = [createTrade(), createTrade()];
  const below = await open(tab);
  const above = await open(own, true);
  expect(app.asks).toEqual([tab, own]);
  expect(isRunning()).toEqual(RUNNING);

  await act(async () => above.unmount());
  expect(app.asks).toEqual([tab, own, tab]);
  expect(isRunning()).toEqual(RUNNING);
  await act(async () => below.unmount());
  expect(isRunning()).toEqual(STOPPED);
});

test('follows the wallet, its network and the connection', async () => {
  const trade = createTrade();
  const { refresh, unmount } = await open(trade);
  const change = async (changes: () => void) => {
    changes();
    await act(async () => refresh());
  };

  await change(() => {
    app.trader = { ...app.trader, currentWallet: { address: '0x2', chainType: 'ETHEREUM' } };
  });
  expect(app.startPrices.mock.lastCall?.[0]).toMatchObject({ address: '0x2' });
  expect(app.asks).toHaveLength(2);

  await change(() => {
    app.isOffline = true;
  });
  expect(trade.getState()).toMatchObject({ tradeableState: 'networkReason', isSubscribeErr: true });
  expect(isRunning().quotes).toBe(false);

  await change(() => {
    app.isOffline = false;
    app.trader = { ...app.trader, isSupportedNetwork: false };
  });
  expect(trade.getState().tradeableState).toBe('nonEthNetworkReason');
  expect(app.channel.client.deactivate).toHaveBeenCalled();
  await change(() => {
    app.trader = { ...app.trader, isSupportedNetwork: true };
  });
  expect(isRunning().quotes).toBe(true);
  unmount();
});
