import { type BigNumber, type Numeric, RoundingMode, toBN } from '@/app/base/math';

const GAS_FACTOR = 1.1;

/** Leaves a margin above the estimate, unless that would come near what fits into a block. */
export function addGasBuffer(estimate: Numeric, limit: Numeric, factor: Numeric = GAS_FACTOR): BigNumber {
  const buffered = toBN(estimate).times(toBN(factor));
  return buffered.lt(toBN(limit)) ? buffered.integerValue(RoundingMode.ROUND_DOWN) : toBN(estimate);
}
