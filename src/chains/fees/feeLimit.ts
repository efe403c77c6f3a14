import type { ChainId } from '@/base/caip2';
import { BigNumber, toBN } from '@/base/math';
import { selectFeeGearsByChain } from '@/store/localData/globalSelectors';
import { MAX_PRIORITY_FEE_LIMIT } from './eip1559';

/** So many times what the network asks is no fee that anybody means to pay. */
export const ABSURD_TIMES = 10;

/** The highest of the levels that the app knows of an EVM network, in wei; 0 without any. */
export function getKnownPrice(chainId: ChainId | null | undefined): BigNumber {
  const { gears = [] } = selectFeeGearsByChain('ETHEREUM', chainId ?? '') ?? {};
  const prices = gears.map(({ maxFeePerGas, gasPrice }) => toBN(maxFeePerGas ?? gasPrice));
  return BigNumber.max(0, ...prices.filter((price) => price.isFinite()));
}

/** A price of this or more isn't signed. Where a coin is worth next to nothing, networks ask more than elsewhere. */
export const getPriceLimit = (chainId: ChainId | null | undefined): BigNumber =>
  BigNumber.max(MAX_PRIORITY_FEE_LIMIT, getKnownPrice(chainId).times(ABSURD_TIMES));
