import { type Numeric, toBN } from '@/base/math';

export interface TimedPrice {
  /** In seconds. */
  timestamp: number;
  price: Numeric;
}

export interface DayBalance {
  /** In whole units. */
  balance: Numeric;
}

export interface ChartPoint {
  /** In milliseconds. */
  time: number;
  value: number;
  index: number;
}

/** What the balance of each day was worth. Every price needs the balance of its day. */
export const parseKData = (prices: TimedPrice[], balances: DayBalance[]): ChartPoint[] =>
  prices.map(({ timestamp, price }, index) => {
    const day = balances[index];
    if (!day) throw new Error('A price has no balance');
    return { time: timestamp * 1000, value: toBN(price).times(toBN(day.balance)).toNumber(), index };
  });

interface Known {
  balance?: Numeric;
  price?: Numeric;
}

interface Days {
  prices: TimedPrice[];
  balances: DayBalance[];
}

const withLast = <Item extends object>(list: Item[], fields: Partial<Item> | undefined | false): Item[] =>
  fields && list.length > 0 ? [...list.slice(0, -1), { ...(list.at(-1) as Item), ...fields }] : list;

/**
 * Both series end today, with what the app knows by now. The oldest days without a price are left out; prices that
 * lack balances can't be matched with days, so that none counts.
 */
export function joinDays(
  received: { prices?: TimedPrice[]; balances?: DayBalance[] },
  { balance, price }: Known,
): Days {
  const balances = withLast(received.balances ?? [], balance !== undefined && { balance });
  // Test coins are worth nothing; the service tells what the real ones have been worth.
  const isWorthless = price !== undefined && toBN(price).isZero();
  const sorted = [...(received.prices ?? [])]
    .sort((one, other) => one.timestamp - other.timestamp)
    .map((day) => (isWorthless ? { ...day, price } : day));
  const prices = sorted.length > balances.length ? [] : withLast(sorted, price !== undefined && { price });
  return { prices, balances: prices.length > 0 ? balances.slice(-prices.length) : balances };
}
