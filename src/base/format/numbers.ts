import { is } from '@/base/is';
import { type BigNumber, type Numeric, RoundingMode, toBN } from '@/base/math';

/** Shown where an amount or a value is unknown. */
export const PLACEHOLDER_VALUE = '~';

type Decimals = number | string | null | undefined;

/** Amounts of the longest tokens that a user is shown in full. */
const MAX_PLACES = 8;

interface NumberForm {
  isGrouped?: boolean;
  rounding?: BigNumber.RoundingMode;
}

/** The number with at most that many decimals; what a user owns is never rounded up. */
export function toNumberText(
  value: Numeric,
  places: number,
  { isGrouped = false, rounding = RoundingMode.ROUND_DOWN }: NumberForm = {},
): string {
  const number = toBN(value);
  if (!number.isFinite()) return PLACEHOLDER_VALUE;
  const rounded = number.decimalPlaces(places, rounding);
  if (rounded.isZero()) return '0';
  return isGrouped ? rounded.toFormat() : rounded.toFixed();
}

const SMALLEST_SHOWN = '0.00000001';
const SIGNIFICANT_DIGITS = 2;

/** For texts that are only shown: what isn't nothing never reads "0". */
export function toDisplayText(value: Numeric, places: number, isGrouped = true): string {
  const number = toBN(value);
  const text = toNumberText(number, places, { isGrouped });
  if (text !== '0' || number.isZero()) return text;
  if (number.abs().isLessThan(SMALLEST_SHOWN)) return `${number.isNegative() ? '-' : ''}<${SMALLEST_SHOWN}`;
  return toNumberText(number, Math.min(MAX_PLACES, SIGNIFICANT_DIGITS - 1 - (number.e ?? 0)));
}

const isBelowOne = (value: Numeric) => toBN(value).abs().isLessThan(1);

/** Of a token that names its decimals in no readable way, no amount is known. */
const shift = (amount: Numeric, places: number): BigNumber =>
  Number.isSafeInteger(places) ? toBN(amount).shiftedBy(places) : toBN(undefined);

export const fromDecimalToUnit = (amount: Numeric, decimals: Decimals): BigNumber =>
  shift(amount, -Number(decimals ?? 0));

/** No number without decimals: what is signed must not be off by a power of ten. */
export const fromUnitToDecimal = (amount: Numeric, decimals: Decimals): BigNumber =>
  shift(is.nil(decimals) ? undefined : amount, Number(decimals ?? 0));

/** For display only: its thousands are separated. */
export const formatAssetBalance = (amount: Numeric, decimals: Decimals, places = MAX_PLACES) =>
  toDisplayText(fromDecimalToUnit(amount, decimals), places);

/** Makes plain texts that can be calculated with, unless thousands are to be separated. */
export const formatNumHelper =
  (places: number) =>
  (value: Numeric, isGrouped = false) =>
    toNumberText(value, places, { isGrouped });

/** With exactly that many decimals, except that nothing is "0". */
export function formatMoney(value: Numeric, places = 2): string {
  const number = toBN(value);
  if (!number.isFinite()) return PLACEHOLDER_VALUE;
  if (number.isZero()) return '0';
  const rounded = number.decimalPlaces(places, RoundingMode.ROUND_HALF_UP);
  return (rounded.isZero() ? rounded.abs() : rounded).toFormat(places);
}

const SMALL_PRICE = 0.0001;
const PRICE_DIGITS = 4;

/** The price with so many decimals; of a very small one its first digits count. */
export function roundPrice(price: Numeric, places: number): BigNumber {
  const number = toBN(price);
  return number.abs().isLessThan(SMALL_PRICE)
    ? number.precision(PRICE_DIGITS)
    : number.decimalPlaces(places, RoundingMode.ROUND_HALF_UP);
}

export function formatPriceNumber(price: Numeric, places: number): string {
  const isSmall = !toBN(price).isZero() && toBN(price).abs().isLessThan(SMALL_PRICE);
  return isSmall ? roundPrice(price, places).toFixed() : formatMoney(price, places);
}

export const formatAmount = (value: Numeric, places = 4) => toDisplayText(value, places);

const MILLION = 1e6;
const BILLION = 1e9;

/** A balance as short as a narrow column needs it. */
export function formatSmartAmount(value: Numeric): string {
  const number = toBN(value);
  if (number.isGreaterThanOrEqualTo(BILLION)) return `${toDisplayText(number.div(BILLION), 2)}B`;
  if (number.isGreaterThanOrEqualTo(MILLION)) return `${toDisplayText(number.div(MILLION), 2)}M`;
  return toDisplayText(number, isBelowOne(number) ? 6 : 4);
}

export const formatListAmount = (amount: Numeric) =>
  toDisplayText(amount, isBelowOne(amount) ? MAX_PLACES : 4);

export const formatValuePrecision = (value: Numeric) => toDisplayText(value, isBelowOne(value) ? 6 : 2);

const SMALLEST_MONEY = 0.01;

export function formatWithMiniValue(value: Numeric, fiatSymbol = ''): string {
  const money = toBN(value);
  const isTiny = money.isGreaterThan(0) && money.isLessThan(SMALLEST_MONEY);
  return isTiny ? `<${fiatSymbol}${SMALLEST_MONEY}` : `${fiatSymbol}${formatMoney(money)}`;
}

export const formatToUnit = (amount: Numeric, decimals: Decimals) =>
  toNumberText(fromDecimalToUnit(amount, decimals), MAX_PLACES);

export const calcTotal = (price: Numeric, amount: Numeric) => toBN(price).times(toBN(amount)).toFixed();

/** The typed number in plain digits: "" is 0, and a comma counts as the decimal point. */
export function toSafeNumStr(text: string | null | undefined): string {
  const number = toBN((text ?? '').trim().replace(',', '.'));
  return number.isFinite() ? number.toFixed() : '0';
}

export const isValidDecimal = (text: string | number, places: number) =>
  (String(text).split('.')[1] ?? '').length <= places;

export const padLeft = (text: string, width: number) => text.padStart(width, '0');

export const addHexPrefix = (text: string) => (text.startsWith('0x') ? text : `0x${text}`);
