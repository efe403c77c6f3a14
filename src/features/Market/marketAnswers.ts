/*
 * Turns the untyped answers of the market service into rows, slugs, rates and chart points. Each
 * reader goes through the fields one by one, and an entry that lacks what identifies it is given
 * up as `undefined`, while other unreadable numbers become NaN. Assets and prices then pass
 * through the builders of `quotationRow`, which turn NaN into an absent value, and repeated ids
 * are merged last.
 */
import { is } from '@/base/is';
import { textOf } from '@/base/text';
import type { KLinePoint } from '@/services/api/market';
import { fieldsOf, integerWithin, listOf } from '@/services/exchange/answers';
import { formatPair, formatPricePair, type QuotationRow } from './quotationRow';

// Reads the answers of the market service: each field by itself, and only as what it has to be.

type Fields = Record<string, unknown>;

const MAX_RANK = 1_000_000;

/**
 * NaN rather than 0 marks what can't be read, so that a missing price isn't taken for a price of
 * zero.
 */
const numberOf = (value: unknown) => (is.numberLike(value) ? Number(value) : Number.NaN);

/** Lists draw each of their rows once. */
const uniqueById = (rows: QuotationRow[]): QuotationRow[] => [
  ...new Map(rows.map((row) => [row.id, row])).values(),
];

/**
 * Slug and symbol are both required here, because the row takes its id from the one and its shown
 * name from the other. A rank outside 1 to `MAX_RANK` becomes 0.
 */
function readAsset(fields: Fields): QuotationRow | undefined {
  const [slug, symbol] = [textOf(fields.slug), textOf(fields.symbol)];
  if (!slug || !symbol) return undefined;
  return formatPair({
    slug,
    symbol,
    fullname: textOf(fields.fullname),
    usd: numberOf(fields.usd),
    rate: numberOf(fields.rate),
    change: numberOf(fields.change),
    ra: numberOf(fields.ra),
    rv: numberOf(fields.rv),
    marketCapUsd: numberOf(fields.marketCapUsd),
    marketRank: integerWithin(fields.marketRank, 1, MAX_RANK) ?? 0,
  });
}

/**
 * The symbol may be missing: `formatPricePair` takes the names from a slug with underscores and
 * needs the symbol only for a slug without them.
 */
function readPrice(fields: Fields): QuotationRow | undefined {
  const slug = textOf(fields.slug);
  if (!slug) return undefined;
  return formatPricePair({
    slug,
    symbol: textOf(fields.symbol),
    fullname: textOf(fields.fullname),
    price: numberOf(fields.price),
    rate: numberOf(fields.rate),
    change: numberOf(fields.change),
    bv: numberOf(fields.bv),
    qv: numberOf(fields.qv),
    cap: numberOf(fields.cap),
  });
}

/** Of a list of assets, or of a search. */
export const readAssetRows = (answer: unknown) => uniqueById(listOf(fieldsOf(answer).data, readAsset));

/**
 * Of rows with the same slug, the place of the first and the content of the last remain, as a Map
 * keeps a key where it was first set.
 */
export const readPriceRows = (answer: unknown) => uniqueById(listOf(answer, readPrice));

export const readSlugs = (answer: unknown): string[] =>
  Array.isArray(answer) ? answer.filter((slug) => is.string(slug) && slug !== '') : [];

/**
 * The comparison drops NaN too, since NaN > 0 is false: `{ EUR: 0.9, CNY: 'much', JPY: -1 }`
 * leaves `{ EUR: 0.9 }`.
 */
export const readRates = (answer: unknown): Record<string, number> =>
  Object.fromEntries(
    Object.entries(fieldsOf(answer))
      .map(([unit, rate]): [string, number] => [unit, numberOf(rate)])
      .filter(([, rate]) => rate > 0),
  );

/**
 * A point needs a finite time. Its prices may still be NaN, and `parseKData` leaves out points
 * whose converted value isn't finite.
 */
export const readKLine = (answer: unknown): KLinePoint[] =>
  listOf(answer, (fields) => {
    const timestamp = numberOf(fields.timestamp);
    return Number.isFinite(timestamp)
      ? {
          timestamp,
          slug: textOf(fields.slug),
          USD: numberOf(fields.USD),
          close: numberOf(fields.close),
          high: numberOf(fields.high),
          volume: numberOf(fields.volume),
        }
      : undefined;
  });
