import {
  formatWithMiniValue,
  fromDecimalToUnit,
  PLACEHOLDER_VALUE,
  toNumberText,
} from '@/base/format/numbers';
import { type Numeric, RoundingMode, toBN } from '@/base/math';

export interface TokenFee {
  gas: Numeric;
  /** In base units of the token. */
  feePerGas: Numeric;
  decimal: number;
  symbol: string;
}

export interface FiatFee extends TokenFee {
  price: Numeric;
  fiatSymbol?: string;
}

const GWEI_DECIMALS = 9;
const FEE_PLACES = 8;

/** The fees of layer-2 networks may lie far below the decimals shown: these keep two digits. */
function toFeeText(value: Numeric): string {
  const fee = toBN(value);
  const places = Math.max(FEE_PLACES, 1 - (fee.isFinite() && !fee.isZero() ? (fee.e ?? 0) : 0));
  return toNumberText(fee, places, { rounding: RoundingMode.ROUND_UP, isGrouped: true });
}

export const formatFeeValue = ({
  value,
  decimal,
  symbol,
}: {
  value: Numeric;
  decimal: number;
  symbol: string;
}) => `${toFeeText(fromDecimalToUnit(value, decimal))} ${symbol}`;

export const formatTokenFee = ({ gas, feePerGas, decimal, symbol }: TokenFee) =>
  formatFeeValue({ value: toBN(gas).times(toBN(feePerGas)), decimal, symbol });

/** The value of an amount in whole units; unknown without a price. */
export function formatFiatValue({
  value,
  price,
  fiatSymbol = '',
}: {
  value: Numeric;
  price: Numeric;
  fiatSymbol?: string;
}): string {
  const money = toBN(value).times(toBN(price));
  return money.isFinite() ? formatWithMiniValue(money, fiatSymbol) : PLACEHOLDER_VALUE;
}

export const formatFee = ({ price, fiatSymbol, ...fee }: FiatFee) => ({
  tokenFee: formatTokenFee(fee),
  fiatFee: formatFiatValue({
    value: fromDecimalToUnit(toBN(fee.gas).times(toBN(fee.feePerGas)), fee.decimal),
    price,
    fiatSymbol,
  }),
});

export const formatGas = (gas: Numeric) => toNumberText(gas, 0);

/** Wei in gwei, without the unit. */
export function formatGasPrice(feePerGas: Numeric): string {
  const gwei = fromDecimalToUnit(feePerGas, GWEI_DECIMALS);
  return toNumberText(gwei, gwei.isLessThan(1) ? GWEI_DECIMALS : 4);
}
