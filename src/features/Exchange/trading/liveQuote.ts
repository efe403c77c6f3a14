/*
 * Turns what a trade shows into questions on the STOMP quote channel, and the answers back into
 * that trade's state. A change waits in one shared timer, then updateRateAndPrice sends it, and
 * handleRateAndOrderUpdate checks the answer against the newest state before it takes over limits,
 * order, rate and amounts. A cut amount leads back to the timer. Connecting and losing the channel
 * act on whichever trade is active at that moment.
 */
import { addQuandrelBreadcrumb } from '@/base/errorReporter';
import { formatNumHelper, fromDecimalToUnit } from '@/base/format/numbers';
import { type Numeric, RoundingMode, toBN } from '@/base/math';
import { createStompClient, getStompClient } from '@/features/Exchange/quotes/quoteClient';
import {
  OrderTimeoutError,
  type QuoteRequest,
  updateRateAndPriceByStomp,
} from '@/features/Exchange/quotes/quotes';
import type { QuoteUpdate } from '@/features/Exchange/quotes/readQuote';
import { calcReceivedAmount, isPositive, TOKEN_AMOUNT_PRECISION } from '@/features/Exchange/rules/orderMath';
import { TradeableState } from '@/features/Exchange/rules/sendOrderModes';
import { getNewMakerTakerTokenAmountUnit } from '@/features/Exchange/rules/tradeAmounts';
import { isOrderMatchTokens } from '@/features/Exchange/rules/validateOrder';
import type { TradableToken } from '@/services/exchange/types';
import { delay } from '@/services/tasks/tasks';
import { getActiveTrade } from './activeTrade';
import type { Trade, TradeState } from './trade';
import { getTrader, refreshBalances } from './trader';

const TYPING_PAUSE = 1000;
const ORDER_CHECK_PAUSE = 300;
const ORDER_WAIT = 5000;

/** Asks for quotes of what the screen shows; only the screen in use may. */
export function updateRateAndPrice(trade: Trade): boolean {
  const state = trade.getState();
  const { currentWallet, isSupportedNetwork } = getTrader();
  // These guards are read when the question goes out, not when the wait began, so a debounced call
  // for a screen that was left meanwhile sends nothing.
  if (state.inLastOrderProcessing || !isSupportedNetwork || getActiveTrade() !== trade) return false;
  // What the exchange thought of the last question says nothing about this one.
  trade.setState({ exchangeable: undefined, nontradableMsg: undefined });
  updateRateAndPriceByStomp({ ...state, currentWallet }, (error, quote, request) =>
    handleRateAndOrderUpdate(trade, error, quote, request),
  );
  return true;
}

/** The channel serves one question at a time, so one of them may wait. */
let waitingAsk: ReturnType<typeof setTimeout> | undefined;

export const stopWaitingAsk = (): void => clearTimeout(waitingAsk);

/**
 * Each call restarts the full pause, for whichever trade it comes, so a run of key presses ends in
 * one question about the final state.
 */
export function updateRateAndPriceDebounce(trade: Trade): void {
  stopWaitingAsk();
  waitingAsk = setTimeout(() => updateRateAndPrice(trade), TYPING_PAUSE);
}

/** False when the touch has only told the exchange that the user is back. */
export function wakeUpFromIDLE(trade: Trade): boolean {
  const isIdle = trade.getState().tradeableState === TradeableState.userIDLEReason;
  // Without a connection there is nobody to tell, so the touch counts as a normal one. Asking
  // doesn't end the idle state; that is left to the answer.
  if (!isIdle || !getStompClient()?.connected) return true;
  updateRateAndPrice(trade);
  return false;
}

function handleConnect(): void {
  addQuandrelBreadcrumb('quote channel connected');
  const trade = getActiveTrade();
  // An idle user gets no quotes on a reconnect: wakeUpFromIDLE asks at the next touch.
  if (trade && trade.getState().tradeableState !== TradeableState.userIDLEReason) {
    updateRateAndPriceDebounce(trade);
    trade.setState({ tradeableState: TradeableState.ok });
  }
  refreshBalances();
}

function handleDisconnect(): void {
  addQuandrelBreadcrumb('quote channel disconnected');
  const trade = getActiveTrade();
  if (!trade) return;
  const { tradeableState } = trade.getState();
  // These two reasons outlast a lost channel; networkReason would hide them, and after a reconnect
  // handleConnect could no longer tell that the user was idle.
  const isKept =
    tradeableState === TradeableState.userIDLEReason || tradeableState === TradeableState.nonEthNetworkReason;
  // Several channel events lead here, and a second run changes nothing more. The order on display
  // stays; only the one that can be confirmed goes.
  trade.setState({
    makerOrder: null,
    tradeableState: isKept ? tradeableState : TradeableState.networkReason,
  });
}

/** The channel keeps the handlers of its first user, so they serve whichever screen is in use. */
export const getQuoteChannel = () =>
  createStompClient({
    onConnect: handleConnect,
    onDisconnect: handleDisconnect,
    onWebSocketClose: handleDisconnect,
    onWebSocketError: handleDisconnect,
    onStompError: handleDisconnect,
  });

const isSameToken = (one: TradableToken, other: TradableToken | undefined) =>
  one.contractAddress === other?.contractAddress && one.symbol === other.symbol;

/**
 * The base token is the one whose amount was typed: SELL with base ETH and quote USDT, and BUY
 * with base USDT and quote ETH, both sell ETH for USDT.
 */
function isForPair({ side, baseToken, quoteToken }: QuoteRequest, { makerToken, takerToken }: TradeState) {
  const [sold, bought] = side === 'SELL' ? [baseToken, quoteToken] : [quoteToken, baseToken];
  return isSameToken(sold, makerToken) && isSameToken(bought, takerToken);
}

const isForMode = ({ side }: QuoteRequest, { operateInputMode }: TradeState) =>
  (side === 'SELL') === (operateInputMode === 'maker');

const getTyped = ({ operateInputMode, makerTokenAmountUnit, takerTokenAmountUnit }: TradeState) =>
  operateInputMode === 'maker' ? makerTokenAmountUnit : takerTokenAmountUnit;

const isForAmount = (request: QuoteRequest, state: TradeState): boolean =>
  isForMode(request, state) && toBN(request.amount).eq(toBN(getTyped(state)));

function getLimits(quote: Partial<QuoteUpdate>, { operateInputMode, makerToken, takerToken }: TradeState) {
  const places = (operateInputMode === 'maker' ? makerToken : takerToken)?.precision ?? 4;
  // Rounds into the allowed range, so that a rounded limit never lies outside it: with 4 places a
  // minimum of 0.123456 becomes 0.1235 and a maximum of 9.99999 becomes 9.9999. A limit that is no
  // finite number becomes undefined.
  const round = (limit: Numeric, rounding: typeof RoundingMode.ROUND_UP | typeof RoundingMode.ROUND_DOWN) =>
    toBN(limit).isFinite() ? toBN(limit).decimalPlaces(places, rounding).toFixed() : undefined;
  return {
    minAmountFromMM: round(quote.minAmount, RoundingMode.ROUND_UP),
    maxAmountFromMM: round(quote.maxAmount, RoundingMode.ROUND_DOWN),
  };
}

const NO_LIMITS = { minAmountFromMM: undefined, maxAmountFromMM: undefined };

/** The amount that the user typed stays; the other one is what the order makes of it. */
function getAmountsOfOrder({ makerOrder, operateInputMode, makerToken, takerToken }: TradeState) {
  if (!makerOrder) return {};
  if (operateInputMode === 'taker') {
    const sold = fromDecimalToUnit(makerOrder.takerAssetAmount, makerToken?.decimal);
    return { makerTokenAmountUnit: sold.toFixed() };
  }
  const bought = fromDecimalToUnit(calcReceivedAmount(makerOrder), takerToken?.decimal);
  return { takerTokenAmountUnit: formatNumHelper(TOKEN_AMOUNT_PRECISION)(bought) };
}

/** Takes an answer of the exchange; the order sheet hands on the last order without a request. */
export function handleRateAndOrderUpdate(
  trade: Trade,
  error: Error | null,
  quote?: Partial<QuoteUpdate>,
  request?: QuoteRequest,
): void {
  if (error || !quote) {
    const isIdle = error instanceof OrderTimeoutError;
    const tradeableState = isIdle ? TradeableState.userIDLEReason : TradeableState.networkReason;
    trade.setState({ isSubscribeErr: true, tradeableState, makerOrder: null });
    return;
  }

  const state = trade.getState();
  const { makerToken, takerToken } = state;
  const { rate, order = null, exchangeable, reason } = quote;
  if (!makerToken || !takerToken) return;
  // An order names its own tokens, so it is checked even without a request, and one for another
  // pair leaves the state untouched. A bare rate can be told only by its request.
  if (order && !isOrderMatchTokens(order, makerToken, takerToken)) return;
  if (!order && request && !isForPair(request, state)) {
    trade.setState({ isSubscribeErr: false, ...NO_LIMITS });
    return;
  }

  const hasRate = isPositive(rate);
  const isForTyped = request && isForMode(request, state) && isForPair(request, state);
  const next: TradeState = {
    ...state,
    ...(isForTyped ? getLimits(quote, state) : NO_LIMITS),
    isSubscribeErr: false,
    exchangeable,
    nontradableMsg: reason,
    order,
    makerOrder: order,
    tradeableState: exchangeable ? TradeableState.ok : TradeableState.quoteReason,
    rate: hasRate ? rate : state.rate,
  };
  if (order) {
    // An order asked for 30 while 3 is typed by now is shown, but moves no amount; otherwise the
    // other field would follow a figure that is gone.
    const isCurrent = !request || isForAmount(request, state);
    trade.setState({ ...next, ...(isCurrent && getAmountsOfOrder(next)) });
  } else {
    // Works on the new limits, which may cut even the typed amount: a 3 with a maximum of 2.5
    // becomes 2.5 and is asked for again. The next answer finds 2.5 unchanged, which ends the
    // round.
    const amounts = hasRate && getNewMakerTakerTokenAmountUnit({ ...next, makerToken, takerToken });
    trade.setState({ ...next, ...amounts });
    // A limit has cut the amount, and offers still come for the former one.
    if (getTyped(trade.getState()) !== getTyped(state)) updateRateAndPriceDebounce(trade);
  }
}

/** Waits for an order that can be confirmed, and tells whether one has come. */
export async function isNewOrderResponded(trade: Trade): Promise<boolean> {
  const hasOrder = () => trade.getState().makerOrder !== null;
  // Counts pauses, not real time: 17 of 300 ms pass the 5000, so the longest wait is about 5.1
  // seconds. With an order already there, no pause is made.
  for (let waited = 0; waited < ORDER_WAIT && !hasOrder(); waited += ORDER_CHECK_PAUSE) {
    await delay(ORDER_CHECK_PAUSE);
  }
  return hasOrder();
}

export function getRefusal(trade: Trade): string | undefined {
  const { isSubscribeErr, exchangeable, nontradableMsg } = trade.getState();
  // An undefined exchangeable means that no answer has come since the last question, which is no
  // refusal; only an explicit false is. A reason that is missing or empty falls back to the
  // general key.
  if (isSubscribeErr || exchangeable !== false) return undefined;
  return nontradableMsg || 'can_not_solve_current_exchange';
}
