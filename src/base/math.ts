import Base from 'bignumber.js';

/** No amount has more digits. Longer ones, which links and nodes may name, would stop the app for minutes. */
const MAX_DIGITS = 1000;

/** The narrow no-break space. */
const THOUSANDS_SEPARATOR = '\u202f';

/**
 * Decimal numbers that always print as plain digits ("0.0000001", never "1e-7")
 * and divide finely enough for tokens of 24 decimals.
 */
export const BigNumber = Base.clone({
  EXPONENTIAL_AT: 1e9,
  DECIMAL_PLACES: 40,
  RANGE: MAX_DIGITS,
  // A narrow space separates thousands: a comma or point would be the decimal sign to half of the world.
  FORMAT: { decimalSeparator: '.', groupSeparator: THOUSANDS_SEPARATOR, groupSize: 3 },
});
export type BigNumber = Base;
export type Numeric = Base.Value | bigint | null | undefined;

export const RoundingMode = {
  ROUND_UP: Base.ROUND_UP,
  ROUND_DOWN: Base.ROUND_DOWN,
  ROUND_CEIL: Base.ROUND_CEIL,
  ROUND_FLOOR: Base.ROUND_FLOOR,
  ROUND_HALF_UP: Base.ROUND_HALF_UP,
  ROUND_HALF_DOWN: Base.ROUND_HALF_DOWN,
  ROUND_HALF_EVEN: Base.ROUND_HALF_EVEN,
} as const;

export const isBigNumber = (value: unknown): value is BigNumber => Base.isBigNumber(value);

/** An absent or unreadable value gives a number that compares false with everything. */
export function toBN(value: Numeric): BigNumber {
  const number = typeof value === 'bigint' ? value.toString() : value;
  const isTooLong = typeof number === 'string' && number.length > MAX_DIGITS;
  return new BigNumber(isTooLong ? Number.NaN : (number ?? Number.NaN));
}

/** The value with exactly that many decimals; the empty text for a value that is no number. */
export function toFixed(value: Numeric, places: number, rounding?: Base.RoundingMode): string {
  const number = toBN(value);
  if (number.isNaN()) return '';
  return rounding === undefined ? number.toFixed(places) : number.toFixed(places, rounding);
}

export const math = { toBN, toFixed, BigNumber, isBigNumber, RoundingMode };
