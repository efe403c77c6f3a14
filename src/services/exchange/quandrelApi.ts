import { gatewayHttpClient } from '@/platform/gateway';
import type { TimedPrice } from '@/services/api/market';
import { ApiError } from '@/services/http/apiError';
import { get, type HttpHeaders, post, quandrelJsonrpc } from '@/services/http/client';
import {
  getOtcHost,
  getQuandrelExchangeHost,
  getQuandrelMarketHost,
  getQuandrelPublisherHost,
  getQuandrelRestfulHostV5,
  getReferralPoolHost,
  getTxPowerHost,
} from '@/services/http/hosts';
import {
  amountOf,
  baseUnitsOf,
  feeShareOf,
  fieldsOf,
  gasOf,
  listOf,
  needed,
  numberWithin,
  optionalText,
  toExchangeConfig,
  toNews,
  toOrderRecord,
  toOtcConfig,
  toSuggestedToken,
  toTradableToken,
} from './answers';
import { compatibleQuandrelOrderField } from './orderRecord';
import { selectQuandrelUrlConfig } from './quandrelStore';
import type { Amount, OrderRecord, OrderState, SignedOrderRequest, SignedTx, SuggestedToken } from './types';

interface Pair {
  base: string;
  quote: string;
}

interface HistoryQuery {
  userAddr: string;
  /** From 1. */
  page: number;
  perpage: number;
}

type OrderBody = SignedOrderRequest & { rate: Amount };

const rest = (path: string) => `${getQuandrelRestfulHostV5()}${path}`;

const callExchange = (method: string, params: object) =>
  quandrelJsonrpc.get(getQuandrelExchangeHost(), method, params);
const callMarket = (method: string, params: object) =>
  quandrelJsonrpc.get(getQuandrelMarketHost(), method, params);

async function getPlain(url: string, params: object) {
  const { data } = await gatewayHttpClient.get<unknown>(url, { params });
  if (!data) throw new Error(`null response ${JSON.stringify(params)}`);
  return fieldsOf(data);
}

const toCompleteOrder = (fields: Record<string, unknown>): OrderRecord | undefined =>
  compatibleQuandrelOrderField(toOrderRecord(fields));

async function getTradeTokenList() {
  const protocols = selectQuandrelUrlConfig().tokenProtocolsLegacy;
  const query = protocols?.length ? { strategy: protocols.join(',') } : undefined;
  return listOf(await get(rest('/tokens/tradable'), query), toTradableToken);
}

/** The maker asset is the bought token. */
export async function getEstimatedGasLimitRequest(params: {
  makerAssetAddress: string;
  takerAssetAddress: string;
}) {
  const answer = fieldsOf(await get(rest('/estimate/gas'), params));
  return {
    pmm: gasOf(answer.pmm),
    uniswap: gasOf(answer.uniswap),
    sushiswap: gasOf(answer.sushiswap),
    bufferFactor: numberWithin(answer.bufferFactor, 0, 100),
  };
}

/** In base units. */
export async function getQuandrelTokenAllowance(params: { tokenAddress: string; userAddress: string }) {
  const { allowance } = fieldsOf(await get(rest('/allowance'), params));
  return { allowance: needed(baseUnitsOf(allowance)) };
}

async function getQuandrelNews() {
  const { items } = fieldsOf(await get(rest('/events')));
  return { items: listOf(items, toNews) };
}

async function postOrder(path: string, body: object, headers: HttpHeaders) {
  const { success, message } = fieldsOf(await post(rest(path), body, headers));
  return { success: typeof success === 'boolean' ? success : undefined, message: optionalText(message) };
}

const placeOrder = (body: OrderBody, headers: HttpHeaders = {}) => postOrder('/order/place', body, headers);

const approveAndSwap = (body: OrderBody & { approvalTx: SignedTx }, headers: HttpHeaders = {}) =>
  postOrder('/order/approve_and_swap', body, headers);

const getMobileAppConfig = async () =>
  toExchangeConfig(await callExchange('quandrel.getMobileAppConfig', {}));

async function getOrderState(executeTxHash: string): Promise<OrderState> {
  const answer = fieldsOf(await callExchange('quandrel.getOrderState', { executeTxHash }));
  const { status, order } = answer;
  return {
    status: optionalText(status)?.toLowerCase(),
    order: order ? toCompleteOrder({ status, executeTxHash, ...fieldsOf(order) }) : undefined,
  };
}

const getOrdersHistory = async (params: HistoryQuery) =>
  listOf(await callExchange('quandrel.getOrdersHistory', params), toCompleteOrder);

const getOrdersHistoryByTradeToken = async (params: HistoryQuery & { token: string }) =>
  listOf(await callExchange('quandrel.getOrdersHistoryByTradeToken', params), toCompleteOrder);

async function getQuandrelSuggestTokens(): Promise<SuggestedToken[]> {
  try {
    return listOf(await callExchange('quandrel.getRecommendTokenList', {}), toSuggestedToken);
  } catch {
    // The choice of tokens works without them, and the call has reported its failure.
    return [];
  }
}

async function getRateAndPrice(params: Pair & { side: string; currency: string }) {
  const url = `${getQuandrelPublisherHost()}/rate`;
  const { marketSnapshot } = fieldsOf(await quandrelJsonrpc.get(url, 'getRateAndPrice', params));
  const { symbol, volumeOf24h, lastTrade } = fieldsOf(marketSnapshot);
  const snapshot = {
    symbol: optionalText(symbol),
    volumeOf24h: optionalText(volumeOf24h),
    lastTrade: optionalText(lastTrade),
  };
  return { marketSnapshot: marketSnapshot ? snapshot : undefined };
}

async function getMarketPrice(base: string, quote: string) {
  const { price } = fieldsOf(await callMarket('api.getMarketPrice', { base, quote }));
  return { price: needed(amountOf(price)) };
}

/** The same trade, priced on other venues. */
const getMarketsQuote = async (params: Pair & { baseAmount: Amount }) =>
  listOf(await callMarket('api.getMarketsQuote', params), (fields) => {
    const [market, price] = [optionalText(fields.market), amountOf(fields.price)];
    return market && price !== undefined ? { market, price, logo: optionalText(fields.logo) } : undefined;
  });

const getMarketPriceHistory = async (params: Pair & { market?: string }) =>
  listOf(
    await callMarket('api.getMarketPriceHistory', { market: 'quandrel', ...params }),
    (fields): TimedPrice | undefined => {
      const timestamp = numberWithin(fields.timestamp, 0, Number.MAX_SAFE_INTEGER);
      const price = amountOf(fields.price);
      return timestamp !== undefined && price !== undefined ? { timestamp, price } : undefined;
    },
  );

async function getOtcConfig() {
  const answer = fieldsOf(await quandrelJsonrpc.get(getOtcHost(), 'otc.getConfigs', {}));
  if (!Array.isArray(answer.urls) || !Array.isArray(answer.tokens)) throw new ApiError('invalid_response');
  return toOtcConfig(answer);
}

/** What a settled order has earned its user. */
async function getTxPower(userAddr: string, txHash: string) {
  const { netFee, power } = await getPlain(getTxPowerHost(), { userAddr, txHash });
  return { netFee: amountOf(netFee) ?? 0, power: amountOf(power) ?? 0 };
}

async function getReferralPool({
  userAddr,
  baseSymbol = '',
  quoteSymbol = '',
}: {
  userAddr: string;
  baseSymbol?: string;
  quoteSymbol?: string;
}) {
  const query = { address: userAddr, base: baseSymbol, quote: quoteSymbol };
  const { feeFactor, qdxBalance, totalEqualQdx } = await getPlain(getReferralPoolHost(), query);
  return {
    /** In 1/10000. */
    feeFactor: needed(feeShareOf(feeFactor)),
    qdxBalance: amountOf(qdxBalance) ?? 0,
    totalEqualQdx: amountOf(totalEqualQdx) ?? 0,
  };
}

/** The exchange's servers. */
export const quandrelApi = {
  getTradeTokenList,
  getQuandrelNews,
  placeOrder,
  approveAndSwap,
  getMobileAppConfig,
  getOrderState,
  getOrdersHistory,
  getOrdersHistoryByTradeToken,
  getQuandrelSuggestTokens,
  getRateAndPrice,
  getMarketPrice,
  getMarketsQuote,
  getMarketPriceHistory,
  getOtcConfig,
  getTxPower,
  getReferralPool,
};
