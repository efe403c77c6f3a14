import { formatMoney, PLACEHOLDER_VALUE } from '@/base/format/numbers';
import { type BigNumber, type Numeric, toBN } from '@/base/math';

/** Stand in place of a gas limit that no node could estimate. */
export const GASLIMIT_NOT_FOUND_ACTOR_FALLBACK = -1;
export const GASLIMIT_ADDR_AMOUNT_DOES_NOT_ENOUGH = -2;

const UNIT_DECIMALS = { FIL: 18, NanoFIL: 9, AttoFIL: 0 };

const makeUnit = (unit: keyof typeof UNIT_DECIMALS) => (amount: Numeric) => {
  const convert = (target: keyof typeof UNIT_DECIMALS) => (): BigNumber =>
    toBN(amount).shiftedBy(UNIT_DECIMALS[unit] - UNIT_DECIMALS[target]);
  return { toFIL: convert('FIL'), toNanoFIL: convert('NanoFIL'), toAttoFIL: convert('AttoFIL') };
};

/** Amounts that turn into each other, such as `FilecoinUnit.FIL('0.1').toAttoFIL()`. */
export const FilecoinUnit = {
  FIL: makeUnit('FIL'),
  NanoFIL: makeUnit('NanoFIL'),
  AttoFIL: makeUnit('AttoFIL'),
};

/** In FIL, for a price in attoFIL per unit of gas. */
export const calcFee = (price: Numeric, gas: Numeric): BigNumber =>
  FilecoinUnit.AttoFIL(toBN(price).times(toBN(gas))).toFIL();

interface FeeRate {
  /** The expected price of a unit of gas, in attoFIL. */
  price: BigNumber;
  baseFee: Numeric;
  gasLimit: Numeric;
  /** What the balance has left for the fee. */
  available: Numeric;
}

/** The most that a unit of gas may cost: the base fee may double. Only what the block asks is charged. */
export function calcFeeCap({ price, baseFee, gasLimit, available }: FeeRate): BigNumber {
  const highest = price.plus(toBN(baseFee));
  const isCovered = highest.times(toBN(gasLimit)).lte(toBN(available));
  return isCovered && price.gte(toBN(baseFee)) ? highest : price;
}

export interface FilecoinFees {
  gasFeeCap?: Numeric;
  gasPremium?: Numeric;
  gasLimit?: { toString(): string };
}

/** What a message costs at a base fee, in FIL; at its cap where that isn't known. */
export function calcMessageFee(
  { gasFeeCap, gasPremium, gasLimit }: FilecoinFees,
  baseFee: Numeric,
): BigNumber {
  const price = toBN(gasPremium).plus(toBN(baseFee));
  return calcFee(price.lt(toBN(gasFeeCap)) ? price : gasFeeCap, String(gasLimit));
}

/** Takes the fee cap in FIL per unit of gas, and the price of a FIL. */
export function formatFee(
  gasFeeCap: Numeric,
  gasLimit: Numeric,
  price: Numeric,
): { fee: string; feeMoney: string } {
  if (toBN(gasLimit).isNegative()) return { fee: PLACEHOLDER_VALUE, feeMoney: '0' };
  const fee = calcFee(FilecoinUnit.FIL(gasFeeCap).toAttoFIL(), gasLimit);
  return { fee: fee.toFixed(), feeMoney: formatMoney(fee.times(toBN(price))) };
}
