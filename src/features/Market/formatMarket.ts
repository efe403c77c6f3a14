import { formatMoney, formatPriceNumber, roundPrice } from '@/base/format/numbers';
import { type BigNumber, type Numeric, toBN } from '@/base/math';
import { selectCurrencyWithUnit, selectLocale } from '@/store/deviceSelectors';
import { selectExchangeRates } from './exchangePairStore';

/** Amounts stay in dollars, and say so, while the rate of the user's currency is unknown. */
function getConversion(): { factor: BigNumber; symbol: string } {
  const { unit, symbol } = selectCurrencyWithUnit();
  const rate = toBN(selectExchangeRates()[unit] as Numeric);
  return rate.isFinite() && rate.isGreaterThan(0)
    ? { factor: rate, symbol }
    : { factor: toBN(1), symbol: '$' };
}

const placesOf = (value: BigNumber) => (value.isGreaterThan(1) ? 2 : 6);

const cutTrailingZeros = (text: string) => (text.includes('.') ? text.replace(/\.?0+$/, '') : text);

/** A price in US dollars as a text in the user's currency. */
export function formatPrice(price: Numeric, withSymbol = true): string {
  const { factor, symbol } = getConversion();
  const value = toBN(price).times(factor);
  return `${withSymbol ? symbol : ''}${cutTrailingZeros(formatPriceNumber(value, placesOf(value)))}`;
}

/** A price in US dollars in the user's currency. */
export function convertPrice(price: Numeric): number {
  const value = toBN(price).times(getConversion().factor);
  return roundPrice(value, placesOf(value)).toNumber();
}

type Unit = [size: number, word: string];

const SIMPLIFIED_UNITS: Unit[] = [
  [1e12, '万亿'],
  [1e8, '亿'],
  [1e4, '万'],
];
const TRADITIONAL_UNITS: Unit[] = [
  [1e12, '萬億'],
  [1e8, '億'],
  [1e4, '萬'],
];
const UNITS: Unit[] = [
  [1e12, 'T'],
  [1e9, 'B'],
  [1e6, 'M'],
];

function listUnits(): Unit[] {
  const locale = selectLocale() ?? '';
  if (/zh-Hant/i.test(locale)) return TRADITIONAL_UNITS;
  return /zh/i.test(locale) ? SIMPLIFIED_UNITS : UNITS;
}

/** A large amount of US dollars in the units of the user's language. */
export function formatLocaleMoney(amount: Numeric, isConverting = false, withSymbol = false): string {
  const { factor, symbol } = getConversion();
  const value = isConverting ? toBN(amount).times(factor) : toBN(amount);
  const unit = listUnits().find(([size]) => value.isGreaterThanOrEqualTo(size));
  const text = unit ? `${formatMoney(value.div(unit[0]))} ${unit[1]}` : formatMoney(value, 0);
  const shownSymbol = isConverting ? symbol : selectCurrencyWithUnit().symbol;
  return `${withSymbol ? shownSymbol : ''}${text}`;
}

/** A fraction as a signed percentage. */
export function formatChange(change: Numeric): string {
  const percentage = toBN(change).times(100);
  const text = percentage.isFinite() && !percentage.isZero() ? percentage.toFixed(2) : '0';
  return `${percentage.isLessThan(0) ? '' : '+'}${text}%`;
}

/** The same in every language: red falls, green rises. */
export function getChangeColor(change: Numeric): string {
  const value = toBN(change);
  if (value.isLessThan(0)) return '#E86767';
  return value.isZero() ? '#B2BAC4' : '#5FC299';
}
