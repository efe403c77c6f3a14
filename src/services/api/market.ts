/*
 * Reads pairs, prices, rankings and price lines from the market services. Requests go either to
 * the market host or to the V2 host, and one list comes from the Rails host. Several calls turn a
 * null answer into an empty list, while others return the answer as it came, so a caller must look
 * at the return type before it iterates.
 */
import { type ChainType, isBitcoin, isEthereum } from '@/base/chainTypes';
import { jsonrpc, quandrelJsonrpc } from '@/services/http/client';
import { getMarketHost, getQuandrelMarketHostV2, getRailsHost } from '@/services/http/hosts';

export interface PairToken {
  symbol: string;
  contractAddress: string;
  decimal: number;
}

export interface TradingPair {
  id: number | string;
  base: PairToken;
  quote: PairToken;
  market?: string;
  protocol?: string;
  tags?: string[];
  anchored?: boolean;
  marketEnabled?: boolean;
  tradingEnabled?: boolean;
  instantExEnabled?: boolean;
  rank?: number;
  rate?: number | string;
  change?: number | string;
  price?: number | string;
}

export type Ticker = Pick<TradingPair, 'id' | 'rate' | 'change' | 'price'>;

export interface TimedPrice {
  /** Seconds. */
  timestamp: number;
  price: number | string;
}

export interface PriceQuery {
  chainType: ChainType;
  address: string;
  caip2?: string;
}

export interface TokenPrice {
  chainType?: string;
  address: string;
  price: number | string;
}

export interface AssetsQuery {
  size: number;
  page: number;
  tag?: string;
  orderBy: { attr: string; isAsc: boolean };
}

export interface MarketAsset {
  symbol: string;
  slug: string;
  fullname: string;
  usd: number | string;
  change: number | string;
  rate: number | string;
  ra: number | string;
  rv: number | string;
  marketCapUsd: number | string;
  marketRank: number;
}

export interface PairPrice {
  slug: string;
  symbol: string;
  fullname: string;
  price: number | string;
  change: number | string;
  rate: number | string;
  bv: number | string;
  qv: number | string;
  cap: number | string;
}

export interface KLineQuery {
  slug: string;
  /** Milliseconds. */
  start: number;
  end: number;
  interval: string;
}

export interface KLinePoint {
  /** Milliseconds. */
  timestamp: number;
  USD: number;
  close: number;
  high: number;
  volume: number;
  slug: string;
}

/**
 * The 300 assets with the largest market cap, on page 0. It is the default of getMarketCap as it
 * stands, and getDeFi spreads it into a new object so that its tag stays out of this one.
 */
const BY_MARKET_CAP: AssetsQuery = {
  size: 300,
  page: 0,
  orderBy: { attr: 'market_cap_usd', isAsc: false },
};

const call = <T>(method: string, params: unknown) => jsonrpc.get<T>(getMarketHost(), method, params);

/**
 * Uses a different client as well as a different host, so it can't be swapped with the helper
 * above.
 */
const callExchange = <T>(method: string, params: unknown) =>
  quandrelJsonrpc.get<T>(getQuandrelMarketHostV2(), method, params);

function toPriceRange(chainType: ChainType, contractAddress: string, beginTime: number, endTime: number) {
  // Bitcoin is asked for by coin and its address is dropped: ('BITCOIN', 'x', 1, 2) gives an empty
  // contractAddress, the times 1 and 2 and the coin 'BTC'.
  if (isBitcoin(chainType)) return { contractAddress: '', beginTime, endTime, coin: 'BTC' };
  // Ethereum keeps the contract address and adds its coin. For other chains the spread of false
  // adds no field at all.
  return { contractAddress, beginTime, endTime, ...(isEthereum(chainType) && { coin: 'ETH' }) };
}

export const marketApi = {
  // Without a query the params are an empty array, not an array that holds undefined.
  getPairList: async (query?: object) =>
    (await call<TradingPair[] | null>('market.getPairList', query ? [query] : [])) ?? [],
  // The answer can be a list, a record of tickers by key, or null, and is not evened out here.
  getTickerList: (ids: TradingPair['id'][]) =>
    call<Ticker[] | Record<string, Ticker> | null>('market.getTickerList', [{ ids }]),
  // The params are a plain object, without the array that the two calls above put around theirs.
  setPriceReminder: (id: TradingPair['id'], pushToken: string, conditions: unknown) =>
    call<unknown>('market.setPriceReminder', { id, pushToken, conditions }),
  /** Begin and end are in seconds. */
  getPriceByTimeRange: async (chainType: ChainType, contractAddress: string, begin: number, end: number) =>
    (await call<TimedPrice[] | null>(
      'market.getPriceByTimeRange',
      toPriceRange(chainType, contractAddress, begin, end),
    )) ?? [],
  getPrices: async (params: PriceQuery[]) =>
    (await call<TokenPrice[] | null>('market.getPrices', params)) ?? [],
  getList: async () => (await jsonrpc.get<unknown[] | null>(getRailsHost(), 'market.getList', [])) ?? [],

  getMarketCap: (query: AssetsQuery = BY_MARKET_CAP) =>
    jsonrpc.get<{ data: MarketAsset[] }>(getQuandrelMarketHostV2(), 'assets.getAssetsList', [query]),
  getDeFi: (query: AssetsQuery = { ...BY_MARKET_CAP, tag: 'defi' }) =>
    callExchange<{ data: MarketAsset[] }>('assets.getAssetsList', [query]),
  /** Factors that turn an amount in US dollars into the currency of their key. */
  getExchangeRate: () => callExchange<Record<string, number>>('prices.exchangeRate', {}),
  // The assets are in the data member, which is not unwrapped here.
  searchPair: (keyword: string) => callExchange<{ data: MarketAsset[] }>('assets.search', { keyword }),
  // Without slugs it answers an empty list and sends no request. The array check also covers a
  // caller that passes something else at run time.
  getPairPrice: async (slugs: string[]) =>
    Array.isArray(slugs) && slugs.length > 0 ? callExchange<PairPrice[]>('prices.getPrices', { slugs }) : [],
  getKLine: (params: KLineQuery) => callExchange<KLinePoint[]>('klines.getLinePrices', params),
  // The symbol goes out as a bare lower-case text, so 'ETH' is sent as 'eth'.
  getRelatedPairs: (symbol: string) =>
    callExchange<string[]>('assets.getPairsBySymbol', symbol.toLowerCase()),
};
