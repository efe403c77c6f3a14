import { formatGasPrice as formatFeePerGas } from '@/base/format/fees';
import { isValidDecimal } from '@/base/format/numbers';
import { is } from '@/base/is';
import { type BigNumber, type Numeric, toBN } from '@/base/math';
import { toWei } from '@/chains/fees/eip1559';
import { FilecoinUnit } from '@/chains/filecoin/fees';
import { MsgType } from '@/features/Transfer/fee/types';
import { type TextKey, t } from '@/i18n/translate';

export interface Validation {
  valid: boolean;
  /** A warning makes the value invalid, a note doesn't. */
  msg: { type: MsgType; text: string } | null;
}

export const FINE: Validation = { valid: true, msg: null };

export const refuse = (key: TextKey, params?: Record<string, unknown>): Validation => ({
  valid: false,
  msg: { type: MsgType.WARNING, text: t(key, params) },
});
const note = (key: TextKey, params?: Record<string, unknown>): Validation => ({
  valid: true,
  msg: { type: MsgType.NORMAL, text: t(key, params) },
});

/** Fees are written in digits, never as "1e9" or "0x9"; an empty field counts as 0. */
export function readTyped(text: string): BigNumber {
  const isPlain = is.numberLike(text) && !/e/i.test(text);
  return toBN(text.trim() === '' ? 0 : isPlain ? text.trim() : undefined);
}

const GWEI_DECIMALS = 9;
const NANO_FIL_DECIMALS = 9;
const MIN_GAS = 21_000;
/** A maximum this many times above the fastest one is taken for a slip. */
const MAX_FEE_TIMES = 4;
const PRIORITY_FEE_TIMES = 10;

const isPositive = (value: BigNumber) => value.gt(0);

export function validateGas(text: string, max: number): Validation {
  const gas = readTyped(text);
  if (!gas.isFinite()) return refuse('invalid_gas');
  if (gas.lt(MIN_GAS)) return refuse('invalid_gas_lt_$min', { min: MIN_GAS });
  if (gas.gt(max)) return refuse('invalid_gas_gt_$max', { max });
  return FINE;
}

/** In gwei. */
export const validateGasPrice = ({ gasPrice }: { gasPrice: string }): Validation =>
  isPositive(readTyped(gasPrice)) && isValidDecimal(gasPrice, GWEI_DECIMALS)
    ? FINE
    : refuse('invalid_gasPrice');

interface MaxFee {
  /** In gwei, as typed; all else in wei. */
  maxFee: string;
  baseFeePerGas: Numeric;
  maxPriorityFeePerGas: Numeric;
  fastestFeePerGas: Numeric;
}

export function validateMaxFee({
  maxFee,
  baseFeePerGas,
  maxPriorityFeePerGas,
  fastestFeePerGas,
}: MaxFee): Validation {
  const typed = readTyped(maxFee);
  if (!isPositive(typed) || !isValidDecimal(maxFee, GWEI_DECIMALS)) return refuse('invalid_max_fee');
  const fee = toBN(toWei(typed));
  if (fee.lt(toBN(maxPriorityFeePerGas))) return refuse('invalid_max_fee_lt_priority_fee');
  if (fee.lt(toBN(baseFeePerGas))) {
    return note('invalid_max_fee_lt_$base_fee', { baseFee: formatFeePerGas(baseFeePerGas) });
  }
  if (fee.gt(toBN(fastestFeePerGas).times(MAX_FEE_TIMES))) {
    const fastest = formatFeePerGas(fastestFeePerGas);
    return note('invalid_max_fee_gt_$fastest_$times', { fastest, times: MAX_FEE_TIMES });
  }
  return FINE;
}

interface MaxPriorityFee {
  /** In gwei, as typed; all else in wei. */
  maxPriorityFee: string;
  baseFeePerGas: Numeric;
  maxFeePerGas: Numeric;
  fastestPriorityFeePerGas: Numeric;
}

export function validateMaxPriorityFee({
  maxPriorityFee,
  baseFeePerGas,
  maxFeePerGas,
  fastestPriorityFeePerGas,
}: MaxPriorityFee): Validation {
  const typed = readTyped(maxPriorityFee);
  if (!typed.gte(0) || !isValidDecimal(maxPriorityFee, GWEI_DECIMALS)) {
    return refuse('invalid_max_priority_fee');
  }
  const fee = toBN(toWei(typed));
  if (fee.gt(toBN(fastestPriorityFeePerGas).times(PRIORITY_FEE_TIMES))) {
    return note('invalid_max_priority_fee_gt_fastest');
  }
  const [base, max] = [toBN(baseFeePerGas), toBN(maxFeePerGas)];
  if (max.gt(base) && base.plus(fee).gt(max)) {
    return note('invalid_max_priority_fee_$mpf_gt_$mf_minus_$base_fee', {
      MPF: maxPriorityFee,
      MF: formatFeePerGas(max),
      BF: formatFeePerGas(base),
    });
  }
  return FINE;
}

interface FeePrice {
  value: string;
  /** The rates of the fast and of the slow level, where there are such. */
  max?: Numeric;
  min?: Numeric;
}

/** A rate in the chain's smallest unit, which has no fractions. */
export function validateFeePrice({ value, max, min }: FeePrice): Validation {
  const fee = t('fee_price');
  const rate = readTyped(value);
  if (!isPositive(rate) || !isValidDecimal(value, 0)) return refuse('invalid_$fee', { fee });
  if (Number(max) && rate.gt(toBN(max))) return note('$fee_gt_high', { fee });
  if (Number(min) && rate.lt(toBN(min))) return note('$fee_lt_low', { fee });
  return FINE;
}

interface FeeRate {
  /** In NanoFIL, as typed. */
  value: string;
  /** The most that a whole message may cost, in attoFIL; absent while that is unknown. */
  maxFee?: Numeric;
  /** In attoFIL. */
  baseFee: Numeric;
  gas: Numeric;
}

export function validateFeeRate({ value, maxFee, baseFee, gas }: FeeRate): Validation {
  const rate = readTyped(value);
  if (!isPositive(rate)) return refuse('invalid_$fee', { fee: t('fee_price') });
  if (!isValidDecimal(value, NANO_FIL_DECIMALS)) {
    return refuse('tip_decimals_cannot_more_than_$max', { max: NANO_FIL_DECIMALS });
  }
  const most = FilecoinUnit.AttoFIL(maxFee).toNanoFIL();
  if (isPositive(most) && rate.times(toBN(gas)).gt(most)) return refuse('tip_cannot_gt_max_fee');
  const base = FilecoinUnit.AttoFIL(baseFee).toNanoFIL();
  return rate.lt(base) ? refuse('tip_cannot_lt_$baseFee', { baseFee: base.toFixed() }) : FINE;
}

/** In whole coins. */
export function validateTip({ tip, decimal }: { tip: string; decimal: number }): Validation {
  if (!readTyped(tip).gte(0)) return refuse('invalid_number');
  return isValidDecimal(tip, decimal) ? FINE : refuse('tip_decimals_cannot_more_than_$max', { max: decimal });
}
