/*
 * Feeds answers straight into handleRateAndOrderUpdate on a fresh trade and looks at the state
 * that comes of them. The sending of quotes, the trader and the active trade are replaced, while
 * the real matching, fee and amount rules stay at work. Fake timers drive the two places that
 * wait: the debounced new question and the polling for an order.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import type { QuotedOrder } from '@/features/Exchange/orders/signing/types';
import {
  OrderTimeoutError,
  type QuoteRequest,
  updateRateAndPriceByStomp,
} from '@/features/Exchange/quotes/quotes';
import type { QuoteUpdate } from '@/features/Exchange/quotes/readQuote';
import type { TradableToken } from '@/services/exchange/types';
import { getActiveTrade } from './activeTrade';
import { handleRateAndOrderUpdate, isNewOrderResponded } from './liveQuote';
import { createTrade, type TradeState } from './trade';

vi.mock('./trader', () => ({
  getTrader: () => ({ isSupportedNetwork: true }),
  refreshBalances: vi.fn(),
}));
vi.mock('./activeTrade', () => ({ getActiveTrade: vi.fn() }));
// Keeps the real exports and replaces only the sending: OrderTimeoutError must stay the very class
// that liveQuote tests with instanceof.
vi.mock('@/features/Exchange/quotes/quotes', async (original) => ({
  ...(await original<object>()),
  updateRateAndPriceByStomp: vi.fn(),
}));
vi.mock('@/features/Exchange/rules/toastInfo', () => ({ toastInfo: vi.fn() }));

const token = (symbol: string, contractAddress: string, decimal: number): TradableToken => {
  return { symbol, contractAddress, decimal, precision: 4, logo: '' };
};
const ETH = token('ETH', ADDRESS_ETH, 18);
const USDT = token('USDT', `0x${'a'.repeat(40)}`, 6);
const DAI = token('DAI', `0x${'d'.repeat(40)}`, 18);

const assetData = ({ contractAddress }: TradableToken) =>
  `0xf47261b0${contractAddress.slice(2).padStart(64, '0')}`;
/**
 * Amounts are in the smallest units: 1000000 at 6 decimals is 1 bought, of which a feeFactor of 30
 * leaves 0.997. The sold amount ends in 1 to reveal lost digits: at 18 decimals it is
 * 3.000000000000000001, more than a floating-point number can hold.
 */
const makeOrder = (sold: TradableToken, bought: TradableToken) =>
  ({
    protocol: 'AMMV2',
    takerAssetAddress: sold.contractAddress,
    takerAssetData: assetData(sold),
    takerAssetAmount: '3000000000000000001',
    makerAssetAddress: bought.contractAddress,
    makerAssetData: assetData(bought),
    makerAssetAmount: '1000000',
    feeFactor: 30,
  }) as QuotedOrder;

const makeRequest = (
  side: 'SELL' | 'BUY',
  baseToken: TradableToken,
  quoteToken: TradableToken,
  amount = '3',
) => ({ side, baseToken, quoteToken, amount }) as QuoteRequest;

/**
 * The 3 is the typed amount, as a new trade starts in maker mode. The 7 is neither the 6 that a
 * rate of 2 gives nor the 0.997 of the order, and both limits are set, so a change or a clearing
 * shows.
 */
const INITIAL: Partial<TradeState> = {
  makerToken: ETH,
  takerToken: USDT,
  makerTokenAmountUnit: '3',
  takerTokenAmountUnit: '7',
  minAmountFromMM: '1',
  maxAmountFromMM: '9',
};
const SELLS_ETH = makeRequest('SELL', ETH, USDT);
const BUYING: Partial<TradeState> = { ...INITIAL, operateInputMode: 'taker' };
const ANSWER = { order: null, exchangeable: true } satisfies QuoteUpdate;

type Case = [
  name: string,
  before: Partial<TradeState>,
  answer: Partial<QuoteUpdate>,
  request: QuoteRequest | undefined,
  changes: Partial<TradeState>,
];
const LIMITS = { minAmount: 0.123456, maxAmount: '9.99999' };
const OK = { exchangeable: true, tradeableState: 'ok' } as const;
const NO_LIMITS = { minAmountFromMM: undefined, maxAmountFromMM: undefined };
const OFFER = makeOrder(ETH, USDT);

// SELL requests name the sold token as base, BUY requests the bought one: SELL ETH/USDT and BUY
// USDT/ETH are the same pair and differ in which amount was typed.
test.each<Case>([
  [
    'a rate moves the amount that follows',
    INITIAL,
    { ...LIMITS, rate: 2 },
    SELLS_ETH,
    { ...OK, rate: 2, takerTokenAmountUnit: '6', minAmountFromMM: '0.1235', maxAmountFromMM: '9.9999' },
  ],
  [
    'an order gives what is left after the fee',
    INITIAL,
    { order: OFFER },
    SELLS_ETH,
    { ...OK, order: OFFER, makerOrder: OFFER, takerTokenAmountUnit: '0.997', ...NO_LIMITS },
  ],
  [
    'an order costs its exact amount',
    BUYING,
    { order: OFFER },
    makeRequest('BUY', USDT, ETH, '7'),
    { ...OK, order: OFFER, makerOrder: OFFER, makerTokenAmountUnit: '3.000000000000000001', ...NO_LIMITS },
  ],
  [
    'an order for what was typed before moves no amount',
    INITIAL,
    { order: OFFER },
    makeRequest('SELL', ETH, USDT, '30'),
    { ...OK, order: OFFER, makerOrder: OFFER, ...NO_LIMITS },
  ],
  [
    'an order for another pair counts for nothing',
    INITIAL,
    { order: makeOrder(ETH, DAI), rate: 5 },
    SELLS_ETH,
    {},
  ],
  [
    'neither does the rate of another pair',
    INITIAL,
    { ...LIMITS, rate: 5 },
    makeRequest('SELL', ETH, DAI),
    NO_LIMITS,
  ],
  [
    'the limits of the other amount are none of the typed one',
    INITIAL,
    { ...LIMITS, exchangeable: false, reason: 'closed' },
    makeRequest('BUY', USDT, ETH),
    { ...NO_LIMITS, exchangeable: false, tradeableState: 'quoteReason', nontradableMsg: 'closed' },
  ],
  [
    'the last order comes without a request',
    INITIAL,
    { order: OFFER, rate: '0.3' },
    undefined,
    { ...OK, order: OFFER, makerOrder: OFFER, rate: '0.3', takerTokenAmountUnit: '0.997', ...NO_LIMITS },
  ],
])('%s', (_name, before, answer, request, changes) => {
  const trade = createTrade(before);
  const initial = trade.getState();
  handleRateAndOrderUpdate(trade, null, { ...ANSWER, ...answer }, request);
  // Spreading the changes over the former state asserts as well that nothing else moved. toEqual
  // treats an undefined field like a missing one, so nontradableMsg needn't be listed where no
  // reason came.
  expect(trade.getState()).toEqual({ ...initial, ...changes });
});

test('an amount that a limit has cut is asked for anew', () => {
  const trade = createTrade(INITIAL);
  vi.mocked(getActiveTrade).mockReturnValue(trade);
  const refusal = { ...ANSWER, exchangeable: false, rate: 2, maxAmount: '2.5' };
  handleRateAndOrderUpdate(trade, null, refusal, SELLS_ETH);
  // The first answer cuts the typed 3 to 2.5 and starts the wait; this one finds 2.5 already there
  // and starts none. So a single question goes out, and repeated refusals don't end in a loop.
  handleRateAndOrderUpdate(trade, null, refusal, SELLS_ETH);
  vi.advanceTimersByTime(5000);
  expect(updateRateAndPriceByStomp).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ makerTokenAmountUnit: '2.5' }),
    expect.any(Function),
  );
});

test('an error takes the order away, and silence means that the user is idle', () => {
  const trade = createTrade({ ...INITIAL, makerOrder: OFFER });
  handleRateAndOrderUpdate(trade, new OrderTimeoutError());
  expect(trade.getState()).toMatchObject({ tradeableState: 'userIDLEReason', makerOrder: null });
  handleRateAndOrderUpdate(trade, new Error('unreadable'));
  expect(trade.getState()).toMatchObject({ tradeableState: 'networkReason', isSubscribeErr: true });
});

// Hooks are registered before the first test runs, so the tests above get fake timers too.
beforeEach(() => void vi.useFakeTimers());

test('the order sheet waits for an order, but not for ever', async () => {
  const trade = createTrade(INITIAL);
  const isThere = isNewOrderResponded(trade);
  // Checks fall at 300, 600, 900 and 1200 ms: the order set at 1000 is found by the fourth, within
  // the 1300 that pass.
  await vi.advanceTimersByTimeAsync(1000);
  trade.setState({ makerOrder: OFFER });
  await vi.advanceTimersByTimeAsync(300);
  await expect(isThere).resolves.toBe(true);

  const isMissing = isNewOrderResponded(createTrade(INITIAL));
  // Seventeen pauses of 300 ms are the first to reach the limit of 5000, so the answer comes at
  // 5100.
  await vi.advanceTimersByTimeAsync(5100);
  await expect(isMissing).resolves.toBe(false);
});
