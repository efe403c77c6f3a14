import type { StompHeaders } from '@stomp/stompjs';
import { toBN } from '@/base/math';
import { type SendOrderMode, SendOrderModes } from '@/features/Exchange/rules/sendOrderModes';
import type { OperateInputMode, TradeAmounts } from '@/features/Exchange/rules/types';
import type { TradableToken } from '@/services/exchange/types';
import { selectCurrency } from '@/store/deviceSelectors';
import type { WalletRecord } from '@/store/models/types';
import { getStompClient, type QuoteListener, QuoteSubscriptionKind } from './quoteClient';
import type { QuoteUpdate } from './readQuote';

/** What the screen shows of a trade. */
export interface QuotedTrade extends TradeAmounts {
  /** What the user sells. */
  makerToken?: TradableToken;
  /** What the user buys. */
  takerToken?: TradableToken;
  operateInputMode: OperateInputMode;
  currentWallet?: Pick<WalletRecord, 'address'> | null;
  sendOrderMode?: SendOrderMode | null;
}

/** What a quote was asked for. The base is the token whose amount the user has typed. */
export interface QuoteRequest {
  currency: string;
  side: 'SELL' | 'BUY';
  base: string;
  quote: string;
  baseToken: TradableToken;
  quoteToken: TradableToken;
  sendOrderMode?: SendOrderMode | null;
  /** "0" asks for a rate alone. */
  amount: string;
  /** In lower case; only orders name it. */
  userAddr?: string;
}

/** Gets a quote, or why there is none. */
export type QuoteCallback = (
  error: Error | null,
  quote: QuoteUpdate | undefined,
  request: QuoteRequest,
) => void;

/** The exchange has stopped offering orders: it takes the user for idle. */
export class OrderTimeoutError extends Error {
  override name = 'QuandrelOrderTimeoutError';
}

const LAST_ORDER_LIMIT = 15_000;

/** As plain decimals; some keyboards type a comma. */
function readAmount(text: string): string {
  const amount = toBN(text.replace(',', '.'));
  return amount.isFinite() && amount.gt(0) ? amount.toFixed() : '0';
}

function toRequest(trade: QuotedTrade): QuoteRequest | undefined {
  const { makerToken, takerToken, operateInputMode, sendOrderMode, currentWallet } = trade;
  if (!makerToken?.symbol || !takerToken?.symbol) return undefined;
  const isSelling = operateInputMode === 'maker';
  const [baseToken, quoteToken] = isSelling ? [makerToken, takerToken] : [takerToken, makerToken];
  const amount = readAmount(isSelling ? trade.makerTokenAmountUnit : trade.takerTokenAmountUnit);
  const userAddr = amount === '0' ? undefined : currentWallet?.address.toLowerCase();
  if (amount !== '0' && !userAddr) return undefined;
  return {
    currency: selectCurrency(),
    side: isSelling ? 'SELL' : 'BUY',
    base: baseToken.symbol,
    quote: quoteToken.symbol,
    baseToken,
    quoteToken,
    sendOrderMode,
    amount,
    userAddr,
  };
}

/** Whether the exchange could be asked. */
function requestQuotes(trade: QuotedTrade, callback: QuoteCallback, lastOrder: boolean): boolean {
  const client = getStompClient();
  const request = toRequest(trade);
  if (!client || !request) return false;

  const { base, quote, side, amount, userAddr, currency, sendOrderMode } = request;
  const subject = `${base.toUpperCase()}_${quote.toUpperCase()}/${side}/${amount}`;
  const headers: StompHeaders = currency ? { currency } : {};
  const tell: QuoteListener = (error, answer) => callback(error, answer, request);

  if (amount === '0') {
    const kind = QuoteSubscriptionKind.userRateSubscription;
    return Boolean(client.subscribe(kind, `/user/rate/${subject}`, tell, headers));
  }

  headers['X-SEND-BY-RELAYER'] = String(sendOrderMode === SendOrderModes.SendOrderByRelayer);
  if (lastOrder) {
    const kind = QuoteSubscriptionKind.lastOrderSubscription;
    const onOrder: QuoteListener = (error, answer) => {
      client.stopSilenceTimer();
      tell(error, answer);
    };
    return Boolean(client.subscribe(kind, `/user/lastOrder/${subject}/${userAddr}`, onOrder, headers));
  }

  const kind = QuoteSubscriptionKind.newOrderSubscription;
  const onOrder: QuoteListener = (error, answer) => {
    tell(error, answer);
    client.restartSilenceTimer(() =>
      callback(new OrderTimeoutError('New Order Timeout'), undefined, request),
    );
  };
  return Boolean(client.subscribe(kind, `/user/order/${subject}/${userAddr}`, onOrder, headers));
}

/** Asks for quotes of the trade, in place of those asked for before: rates alone, or orders once it has an amount. */
export function updateRateAndPriceByStomp(
  trade: QuotedTrade,
  callback: QuoteCallback,
  lastOrder = false,
): void {
  requestQuotes(trade, callback, lastOrder);
}

/** The order that the exchange stands by; fails when there is no connection or no answer in time. */
export const getLastOrderAsync = (trade: QuotedTrade): Promise<QuoteUpdate> =>
  new Promise((resolve, reject) => {
    const fail = () => reject(new Error('quandrel_network_request_failed'));
    const timer = setTimeout(fail, LAST_ORDER_LIMIT);
    const isAsked = requestQuotes(
      trade,
      (error, quote) => {
        clearTimeout(timer);
        if (quote) resolve(quote);
        else reject(error);
      },
      true,
    );
    if (isAsked) return;
    clearTimeout(timer);
    fail();
  });
