/*
 * Keeps the market's trading pairs in one module-wide array and lays fresh tickers over them. The
 * pairs are loaded and checked once, then filtered to those of the own venue, whose tickers are
 * asked for in chunks. What comes back is merged into copies, which are both returned and put into
 * the array. Ids may be numbers or numeric strings, so they are compared as numbers throughout.
 */
import { is } from '@/base/is';
import { textOf } from '@/base/text';
import { isMarketEnabled, isQuandrel, isTradingEnabled } from '@/features/Exchange/rules/pairRules';
import { marketApi, type PairToken, type TradingPair } from '@/services/api/market';
import { fieldsOf, integerWithin, listOf, optionalText } from '@/services/exchange/answers';

type PairId = TradingPair['id'];
export type PairRates = Pick<TradingPair, 'rate' | 'change' | 'price'>;

export const MAX_TICKERS_REQUEST_LENGTH = 300;

const MAX_DECIMALS = 77;

/** The market's pairs, kept from the first load that finds any until the app ends. */
let pairsInMemory: TradingPair[] = [];

/**
 * This is the live array and not a copy. Callers have to filter or copy before they sort, or they
 * would reorder the pairs for everyone else.
 */
export const getPairsFromMemory = () => pairsInMemory;

const isNumeric = (value: unknown): value is number | string => is.numberLike(value);

/**
 * A token without a symbol, or without an integer of decimals from 0 to `MAX_DECIMALS`, gives
 * `undefined`, and `toTradingPair` then drops the whole pair.
 */
function toPairToken(value: unknown): PairToken | undefined {
  const fields = fieldsOf(value);
  const [symbol, contractAddress] = [textOf(fields.symbol), textOf(fields.contractAddress)];
  const decimal = integerWithin(fields.decimal, 0, MAX_DECIMALS);
  return symbol && decimal !== undefined ? { symbol, contractAddress, decimal } : undefined;
}

/** Only the values that are there, so that they can be laid over older ones. */
function toRates({ rate, change, price }: Record<string, unknown>): PairRates {
  // Spreading `false` adds no key. A key holding `undefined` would wipe out the older value when
  // the rates are spread over a pair.
  return {
    ...(isNumeric(rate) && { rate }),
    ...(isNumeric(change) && { change }),
    ...(isNumeric(price) && { price }),
  };
}

/**
 * The flags count only when they are literally `true`, so 1 or 'true' leaves a pair disabled.
 */
function toTradingPair(fields: Record<string, unknown>): TradingPair | undefined {
  const { id, tags, rank } = fields;
  const [base, quote] = [toPairToken(fields.base), toPairToken(fields.quote)];
  if (!isNumeric(id) || !base || !quote) return undefined;
  return {
    id,
    base,
    quote,
    market: optionalText(fields.market),
    protocol: optionalText(fields.protocol),
    tags: Array.isArray(tags) ? tags.filter(is.string) : [],
    anchored: fields.anchored === true,
    marketEnabled: fields.marketEnabled === true,
    tradingEnabled: fields.tradingEnabled === true,
    instantExEnabled: fields.instantExEnabled === true,
    rank: isNumeric(rank) ? Number(rank) : undefined,
    ...toRates(fields),
  };
}

export async function getAndSetPairsToMemoryAsync(): Promise<TradingPair[]> {
  // An empty result isn't final: the length is still 0, so the next call asks again. If the
  // request fails, the error goes to the caller and the memory stays as it was.
  if (pairsInMemory.length === 0) pairsInMemory = listOf(await marketApi.getPairList(), toTradingPair);
  return pairsInMemory;
}

/** The tickers of at most `MAX_TICKERS_REQUEST_LENGTH` pairs, by the number of the pair. */
export async function getPairsRateAsync(ids: PairId[]): Promise<Map<number, PairRates>> {
  // `Object.values` takes an array as well as an object keyed by id, and a null answer becomes an
  // empty map.
  const tickers = Object.values((await marketApi.getTickerList(ids)) ?? {}).map(fieldsOf);
  return new Map(
    tickers.filter(({ id }) => isNumeric(id)).map((ticker) => [Number(ticker.id), toRates(ticker)]),
  );
}

/**
 * The last chunk may be shorter: 301 items at a length of 300 give chunks of 300 and 1. No items
 * give no chunks, and so no request.
 */
function toChunks<Item>(items: Item[], length: number): Item[][] {
  const count = Math.ceil(items.length / length);
  return Array.from({ length: count }, (_, index) => items.slice(index * length, (index + 1) * length));
}

/** Pairs whose tickers can't be had stay as they are. */
export async function getUpdatedRatePairsAndUpdatePairMemory(pairs: TradingPair[]): Promise<TradingPair[]> {
  const chunks = toChunks(
    pairs.map(({ id }) => id),
    MAX_TICKERS_REQUEST_LENGTH,
  );
  // With `Promise.all` one failed request would lose the tickers of all the others. Here a failed
  // chunk merely adds no rates.
  const answers = await Promise.allSettled(chunks.map(getPairsRateAsync));
  const rates = new Map(
    answers.flatMap((answer) => (answer.status === 'fulfilled' ? [...answer.value] : [])),
  );

  const updated = new Map<number, TradingPair>();
  const result = pairs.map((pair) => {
    const id = Number(pair.id);
    const pairRates = rates.get(id);
    if (!pairRates) return pair;
    // The pair itself isn't changed, so whoever holds the old object sees no change. A pair `{
    // price: 5 }` with the ticker `{ rate: 2 }` becomes `{ price: 5, rate: 2 }`.
    const copy = { ...pair, ...pairRates };
    updated.set(id, copy);
    return copy;
  });
  // Matched by id and not by position, because `pairs` is often a filtered part of the memory.
  for (const [index, { id }] of pairsInMemory.entries()) {
    const copy = updated.get(Number(id));
    if (copy) pairsInMemory[index] = copy;
  }
  return result;
}

/** The pairs that the own venue trades, with their tickers; none while the market can't be reached. */
export async function getQuandrelTradingPairsAsync(): Promise<TradingPair[]> {
  // A failed load becomes an empty list, which leads to no ticker requests and an empty result.
  const pairs = await getAndSetPairsToMemoryAsync().catch(() => []);
  return getUpdatedRatePairsAndUpdatePairMemory(
    pairs.filter((pair) => isQuandrel(pair) && isTradingEnabled(pair) && isMarketEnabled(pair)),
  );
}
