import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { APP_HOST_CONFIG, buildEnvConfig } from '@/base/buildConfig';
import { ADDRESS_ETH } from '@/base/constants';
import { calcReceivedAmount } from '@/features/Exchange/rules/orderMath';
import { isOrderMatchTokens } from '@/features/Exchange/rules/validateOrder';
import type { TradableToken } from '@/services/exchange/types';
import { quandrelReducer } from '@/store/slices/quandrel';
import type { RootState } from '@/store/state';
import { bindTestStore } from '@/store/testStore';
import { token } from '../../../../local/ethereum/chains';
import { type LocalNetwork, startLocalNetwork } from '../../../../local/network';
import { exchangeContracts } from '../../../../local/services/exchangeRelayer';
import { createStompClient } from './quoteClient';
import { getLastOrderAsync, type QuoteCallback, type QuotedTrade, updateRateAndPriceByStomp } from './quotes';
import type { QuoteUpdate } from './readQuote';

const host = vi.hoisted(() => ({ url: '' }));
vi.mock('@/services/http/hosts', () => ({
  getQuandrelPublisherHost: () => `${host.url}/hosts/quandrel/publisher/rpc`,
}));
vi.mock('@/base/device', () => ({ getDeviceToken: () => 'device' }));

let network: LocalNetwork;
const onConnect = vi.fn();
const onStompError = vi.fn();
const client = createStompClient({ onConnect, onStompError });

const ETH = { contractAddress: ADDRESS_ETH, symbol: 'ETH', decimal: 18 } as TradableToken;
const TSD = { contractAddress: token.address, symbol: 'TSD', decimal: 6 } as TradableToken;

const trade = (fields: Partial<QuotedTrade> = {}): QuotedTrade => ({
  makerToken: ETH,
  takerToken: TSD,
  makerTokenAmountUnit: '2',
  takerTokenAmountUnit: '',
  operateInputMode: 'maker',
  currentWallet: network.accounts[0],
  sendOrderMode: 'SendOrderBySelf',
  ...fields,
});

function login(authToken: string): void {
  const quandrel = { ...quandrelReducer(undefined, { type: 'START' }), ...exchangeContracts() };
  const device = { settings: { currency: 'USD' }, authToken };
  bindTestStore({ device, quandrel } as unknown as RootState, (state) => state);
}

beforeAll(async () => {
  vi.stubGlobal('WebSocket', WebSocket);
  network = await startLocalNetwork({ port: 0 });
  host.url = network.url;
  Object.assign(APP_HOST_CONFIG.PRODUCTION, buildEnvConfig(network.url));
});

afterAll(async () => {
  await client.client.deactivate();
  await network.close();
});

test('quotes follow the trade, through a lost login, until a firm order', async () => {
  const { state } = network;
  state.requiresLogin = true;
  state.tokens.add('valid');
  login('expired');
  client.activate();
  await vi.waitFor(() => expect(onStompError).toHaveBeenCalled());
  login('valid');
  await vi.waitFor(() => expect(onConnect).toHaveBeenCalled());

  const stale = vi.fn<QuoteCallback>();
  updateRateAndPriceByStomp(trade({ makerTokenAmountUnit: '' }), stale);
  await vi.waitFor(() => expect(stale.mock.calls.length).toBeGreaterThan(2));
  const rates = stale.mock.calls.map(([, quote]) => quote?.rate);
  expect(new Set(rates).size).toBeGreaterThan(1);

  const offers: (QuoteUpdate | undefined)[] = [];
  updateRateAndPriceByStomp(trade({ makerTokenAmountUnit: '' }), stale);
  updateRateAndPriceByStomp(trade(), (_, quote) => offers.push(quote));
  const staleCount = stale.mock.calls.length;
  await vi.waitFor(() => expect(offers.length).toBeGreaterThan(1));
  expect(stale).toHaveBeenCalledTimes(staleCount);
  const order = offers.at(-1)?.order;
  expect(order).toMatchObject({ takerAssetAmount: `2${'0'.repeat(18)}`, protocol: 'RFQV1' });
  expect(isOrderMatchTokens(order, ETH, TSD)).toBe(true);

  const buying = { operateInputMode: 'taker', takerTokenAmountUnit: '1234.567891' } as const;
  const firm = await getLastOrderAsync(trade(buying));
  expect(firm.order && calcReceivedAmount(firm.order)).toBe('1234567891');

  state.exchange.limits.max = 1000;
  const refused = await getLastOrderAsync(trade(buying));
  expect(refused).toMatchObject({
    order: null,
    exchangeable: false,
    maxAmount: '1000',
    reason: 'can_not_solve_current_exchange',
  });
});
