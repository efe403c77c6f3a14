/*
 * Describes the fields of an Ethereum fee: prices are typed in gwei and held in wei, gas is held
 * as a whole number.
 */
import { ETHEREUM_BLOCK_GAS_LIMIT } from '@/base/constants';
import { type Numeric, RoundingMode, toBN } from '@/base/math';
import { toGwei, toWei } from '@/chains/fees/eip1559';
import { validateGas } from './feeRules';
import type { FeeField } from './types';

export const FEE_UNIT = 'GWEI';
export const LABEL_GAS = 'Gas';

export const gweiField = { unit: FEE_UNIT, toText: toGwei, toValue: toWei };

export const makeGasField = (name: 'gas' | 'currentGas'): FeeField => ({
  name,
  label: LABEL_GAS,
  toText: (gas: Numeric) => toBN(gas).toFixed(),
  // Gas has no fractions.
  toValue: (typed) => toBN(typed).integerValue(RoundingMode.ROUND_DOWN).toFixed(),
  // Judges the text with its decimals: 21000.5 passes and is held as 21000.
  validate: (text) => validateGas(text, ETHEREUM_BLOCK_GAS_LIMIT),
});
