/*
 * Brings assets, prices, DeFi tokens and exchange pairs into one shape of row, so that lists can
 * show and sort them alike. Numbers pass through `toNumber`, which makes unusable ones
 * `undefined`, and quoted prices through `toPrice`, which applies the rate of the entry. The id of
 * each row is what later requests and the watchlist refer to.
 */
import { type Numeric, toBN } from '@/base/math';
import type { MarketAsset, PairPrice, TradingPair } from '@/services/api/market';

/** A row of a market list; its money is in US dollars. */
export interface QuotationRow {
  tokenIn: string;
  /** Empty for a token. */
  tokenOut: string;
  /** Names the row to the market service and in the watchlist. */
  id: string;
  /** The venue of a pair. */
  market: string;
  /** A fraction: 0.0123 stands for +1.23 %. */
  change?: number;
  price?: number;
  bv?: number;
  /** The traded volume. */
  qv?: number;
  cap?: number;
  /**
   * Differs by source: a token's own symbol, the whole slug for a row of `formatPricePair`, or the
   * base token's symbol for an exchange pair.
   */
  symbol: string;
  fullname: string;
  isToken?: boolean;
  rank?: number;
  isSlug?: boolean;
}

export interface DeFiAsset {
  id: string;
  symbol: string;
  fullname: string;
  price: number | string;
  rate?: number | string;
  /** In percent. */
  change1d?: number | string;
  marketCapUsd?: number | string;
  marketRank?: number;
}

/**
 * NaN must not reach a row: `sortPairs` replaces only absent values by 0, and a comparison with
 * NaN would upset the order.
 */
function toNumber(value: Numeric): number | undefined {
  const number = toBN(value);
  return number.isFinite() ? number.toNumber() : undefined;
}

/**
 * A rate that is zero or not finite counts as 1: a price of 2 gives 1 at a rate of 0.5 and stays 2
 * without a rate.
 */
const toPrice = (price: Numeric, rate: Numeric) => {
  const factor = toBN(rate);
  return toNumber(toBN(price).times(factor.isFinite() && !factor.isZero() ? factor : 1));
};

export const formatPair = (asset: MarketAsset): QuotationRow => ({
  tokenIn: asset.symbol,
  tokenOut: '',
  id: asset.slug,
  market: '',
  change: toNumber(asset.change),
  price: toPrice(asset.usd, asset.rate),
  bv: toNumber(asset.ra),
  qv: toNumber(asset.rv),
  isToken: true,
  rank: asset.marketRank,
  symbol: asset.symbol,
  cap: toNumber(asset.marketCapUsd),
  isSlug: true,
  fullname: asset.fullname,
});

const capitalize = (text: string) => text.charAt(0).toUpperCase() + text.slice(1).toLowerCase();

/**
 * A slug with underscores is read as venue, base and quote: 'kraken_eth_usdt' gives the market
 * 'Kraken' and the tokens 'ETH' and 'USDT'. Any other slug belongs to a single token, so the
 * symbol becomes `tokenIn`, and market and `tokenOut` stay empty.
 */
export function formatPricePair(entry: PairPrice): QuotationRow {
  const { slug, symbol, fullname } = entry;
  const [venue = '', base = '', quote = ''] = slug.includes('_') ? slug.split('_') : ['', symbol];
  return {
    tokenIn: base.toUpperCase(),
    tokenOut: quote.toUpperCase(),
    id: slug,
    market: capitalize(venue),
    change: toNumber(entry.change),
    price: toPrice(entry.price, entry.rate),
    bv: toNumber(entry.bv),
    qv: toNumber(entry.qv),
    cap: toNumber(entry.cap),
    symbol: slug,
    fullname,
  };
}

/**
 * The change arrives in percent and is divided by 100 to match the other rows: 1.23 becomes
 * 0.0123.
 */
export const formatDeFi = (asset: DeFiAsset): QuotationRow => ({
  tokenIn: asset.symbol,
  tokenOut: '',
  id: asset.id,
  market: '',
  change: toNumber(toBN(asset.change1d).div(100)),
  price: toPrice(asset.price, asset.rate),
  bv: 0,
  qv: 0,
  isToken: true,
  rank: asset.marketRank,
  symbol: asset.symbol,
  cap: toNumber(asset.marketCapUsd),
  fullname: asset.fullname,
});

/** The market service knows a pair by its venue and its tokens. */
export const formatTradingPair = ({
  market = '',
  base,
  quote,
  price,
  change,
}: TradingPair): QuotationRow => ({
  tokenIn: base.symbol,
  tokenOut: quote.symbol,
  id: [market, base.symbol, quote.symbol].join('_').toLowerCase(),
  market,
  change: toNumber(change),
  price: toNumber(price),
  symbol: base.symbol,
  fullname: '',
});
