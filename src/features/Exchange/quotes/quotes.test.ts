import type { StompConfig, StompHeaders } from '@stomp/stompjs';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import type { TradableToken } from '@/services/exchange/types';
import { quandrelReducer } from '@/store/slices/quandrel';
import type { RootState } from '@/store/state';
import { bindTestStore } from '@/store/testStore';
import { createStompClient } from './quoteClient';
import { getLastOrderAsync, OrderTimeoutError, type QuotedTrade, updateRateAndPriceByStomp } from './quotes';

interface Subscription {
  destination: string;
  headers: StompHeaders;
  push: (body: string) => void;
}

const broker = vi.hoisted(() => ({
  host: 'https://quotes.quandrel.test/rpc',
  isActive: false,
  isConnected: true,
  config: {} as StompConfig,
  live: [] as Subscription[],
}));

vi.mock('@stomp/stompjs', () => ({
  Client: class {
    constructor(config: StompConfig) {
      broker.config = config;
    }
    get connected() {
      return broker.isConnected;
    }
    activate() {
      broker.isActive = true;
    }
    deactivate() {
      broker.isActive = false;
    }
    subscribe(destination: string, listener: (message: { body: string }) => void, headers: StompHeaders) {
      const subscription = { destination, headers, push: (body: string) => listener({ body }) };
      broker.live.push(subscription);
      return { unsubscribe: () => broker.live.splice(broker.live.indexOf(subscription), 1) };
    }
  },
}));
vi.mock('@/base/device', () => ({ getDeviceToken: () => 'device' }));
vi.mock('@/base/errorReporter', () => ({
  addQuandrelBreadcrumb: () => undefined,
  captureQuandrelException: () => undefined,
}));
vi.mock('@/services/http/hosts', () => ({
  getQuandrelPublisherHost: () => broker.host,
}));
vi.mock('@/store/localData/ownHosts', () => ({
  isOwnHost: (url: string) => url.startsWith('https://quotes.quandrel.test/'),
}));
vi.mock('@/platform/gateway', () => ({
  DOMAINS: { main: { ident: '' }, exchange: { ident: '' } },
  getEndpoint: async () => ({ purge: (url: string) => url.replace('quandrel.test', 'stand-in.test') }),
}));

const token = (symbol: string) => ({ symbol, contractAddress: '0x' }) as TradableToken;

const trade = (fields: Partial<QuotedTrade> = {}): QuotedTrade => ({
  makerToken: token('ETH'),
  takerToken: token('tsd'),
  makerTokenAmountUnit: '1',
  takerTokenAmountUnit: '',
  operateInputMode: 'maker',
  currentWallet: { address: '0xABC' },
  ...fields,
});

const onConnect = vi.fn();
const client = createStompClient({ onConnect });

function startStore(quandrel: Partial<RootState['quandrel']> = {}, authToken = 'login') {
  const device = { settings: { currency: 'EUR' }, authToken };
  const state = { device, quandrel: { ...quandrelReducer(undefined, { type: 'START' }), ...quandrel } };
  bindTestStore(state as unknown as RootState, (now) => now);
}

beforeEach(() => {
  vi.useFakeTimers();
  client.unSubscribeAll();
  client.stopSilenceTimer();
  broker.isConnected = true;
  startStore();
});

test.each<[Partial<QuotedTrade>, string]>([
  [{}, '/user/order/ETH_TSD/SELL/1/0xabc'],
  [{ makerTokenAmountUnit: '' }, '/user/rate/ETH_TSD/SELL/0'],
  [{ makerTokenAmountUnit: '0.' }, '/user/rate/ETH_TSD/SELL/0'],
  [{ makerTokenAmountUnit: 'x' }, '/user/rate/ETH_TSD/SELL/0'],
  [{ makerTokenAmountUnit: '12.' }, '/user/order/ETH_TSD/SELL/12/0xabc'],
  [{ makerTokenAmountUnit: '1,50' }, '/user/order/ETH_TSD/SELL/1.5/0xabc'],
  [{ makerTokenAmountUnit: '0.00000001' }, '/user/order/ETH_TSD/SELL/0.00000001/0xabc'],
  [{ operateInputMode: 'taker', takerTokenAmountUnit: '100' }, '/user/order/TSD_ETH/BUY/100/0xabc'],
])('%o asks at %s', (fields, destination) => {
  updateRateAndPriceByStomp(trade({ makerTokenAmountUnit: '5' }), vi.fn());
  updateRateAndPriceByStomp(trade(fields), vi.fn());
  expect(broker.live.map((subscription) => subscription.destination)).toEqual([destination]);
});

test('each subscription tells what the app can trade, and who sends the order', () => {
  updateRateAndPriceByStomp(trade({ sendOrderMode: 'SendOrderByRelayer' }), vi.fn());
  const common = { 'X-QUANDREL-VERSION': '5.2.0', 'X-DEVICE-TOKEN': 'device' };
  expect(broker.live[0]?.headers).toEqual({ ...common, currency: 'EUR', 'X-SEND-BY-RELAYER': 'true' });

  const { urlConfig, addressBookV5 } = quandrelReducer(undefined, { type: 'START' });
  startStore({
    urlConfig: { ...urlConfig, orderProtocolsLegacy: ['RFQV1', 'AMMV2'] } as typeof urlConfig,
    addressBookV5: { ...addressBookV5, version: '5.1.0' },
  });
  client.subscribe(1, '/somewhere', vi.fn(), { 'X-DEVICE-TOKEN': 'other' });
  expect(broker.live[0]?.headers).toEqual({
    ...common,
    'X-QUANDREL-VERSION': '5.1.0',
    'X-STRATEGY': 'RFQV1,AMMV2',
  });
});

test('offers that stop are a sign of idleness; only what the exchange says counts as an offer', () => {
  const callback = vi.fn();
  updateRateAndPriceByStomp(trade(), callback);
  vi.advanceTimersByTime(60_000);
  expect(callback).not.toHaveBeenCalled();

  const [offers] = broker.live;
  offers?.push('{"rate":"2500.5","exchangeable":true,"minAmount":0.1}');
  const quote = { rate: '2500.5', exchangeable: true, minAmount: 0.1, order: null };
  const request = expect.objectContaining({ side: 'SELL', base: 'ETH', quote: 'tsd', amount: '1' });
  expect(callback).toHaveBeenLastCalledWith(null, expect.objectContaining(quote), request);
  vi.advanceTimersByTime(5999);
  offers?.push('None');
  expect(callback).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(1);
  expect(callback).toHaveBeenLastCalledWith(expect.any(OrderTimeoutError), undefined, request);
});

test('a lost connection is no sign of idleness', () => {
  const callback = vi.fn();
  updateRateAndPriceByStomp(trade(), callback);
  broker.live[0]?.push('{}');
  broker.live.length = 0;
  broker.config.onWebSocketClose?.({} as never);
  vi.advanceTimersByTime(60_000);
  expect(callback).toHaveBeenCalledTimes(1);
});

test.each([
  ['no JSON', 'gone'],
  [
    'an order without a known protocol',
    '{"order":{"protocol":"X","makerAssetAmount":"1","takerAssetAmount":"1"}}',
  ],
])('%s is an error', (_, body) => {
  const callback = vi.fn();
  updateRateAndPriceByStomp(trade(), callback);
  broker.live[0]?.push(body);
  expect(callback).toHaveBeenCalledExactlyOnceWith(expect.any(Error), undefined, expect.anything());
});

describe('the last order', () => {
  test('ends the wait for new ones', async () => {
    const callback = vi.fn();
    updateRateAndPriceByStomp(trade(), callback);
    broker.live[0]?.push('{}');
    const last = getLastOrderAsync(trade());
    expect(broker.live.map(({ destination }) => destination)).toEqual([
      '/user/lastOrder/ETH_TSD/SELL/1/0xabc',
    ]);
    broker.live[0]?.push('{"rate":2,"reason":"closed"}');
    expect(await last).toMatchObject({ rate: 2, reason: 'closed', exchangeable: false });
    vi.advanceTimersByTime(60_000);
    expect(callback).toHaveBeenCalledTimes(1);
  });

  test('is not waited for without a connection, nor for ever', async () => {
    const silent = getLastOrderAsync(trade());
    const refusal = expect(silent).rejects.toThrow('quandrel_network_request_failed');
    await vi.advanceTimersByTimeAsync(15_000);
    await refusal;
    broker.isConnected = false;
    await expect(getLastOrderAsync(trade())).rejects.toThrow('quandrel_network_request_failed');
  });
});

describe('the connection', () => {
  test('is shared, and tells its first owner', () => {
    const other = vi.fn();
    expect(createStompClient({ onConnect: other })).toBe(client);
    broker.config.onConnect?.({} as never);
    expect([onConnect.mock.calls.length, other.mock.calls.length]).toEqual([1, 0]);
  });

  test('outlives a short absence', () => {
    client.activate();
    client.deactivate();
    vi.advanceTimersByTime(4999);
    client.activate();
    vi.advanceTimersByTime(60_000);
    expect(broker.isActive).toBe(true);
    client.deactivate();
    vi.advanceTimersByTime(5000);
    expect(broker.isActive).toBe(false);
  });

  test('takes the login of the moment, and the domain that can be reached', async () => {
    const attempt = { active: true, brokerURL: '' };
    startStore({}, 'new login');
    await broker.config.beforeConnect?.(attempt as never);
    expect(attempt.brokerURL).toBe(
      'wss://quotes.stand-in.test/exchange/websocket?Authorization=Token%20new%20login',
    );
    broker.host = 'https://named-by-remote-configuration.test/rpc';
    await broker.config.beforeConnect?.(attempt as never);
    expect(attempt.brokerURL).toBe('wss://named-by-remote-configuration.test/exchange/websocket');
  });
});
