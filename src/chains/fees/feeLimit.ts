import { type ChainId, genEthereumCaip2FromChainId, parseChainIdToNum } from '@/base/caip2';
import type { ChainType } from '@/base/chainTypes';
import { BigNumber, type Numeric, toBN } from '@/base/math';
import { selectFeeGearsByChain } from '@/store/localData/globalSelectors';
import { networks } from '@/store/networks/builtIn';
import { MAX_PRIORITY_FEE_LIMIT } from './eip1559';

/** So many times what the network asks is no fee that anybody means to pay. */
export const ABSURD_TIMES = 10;

/** The highest of the levels that the app knows of an EVM network, in wei; 0 without any. */
export function getKnownPrice(chainId: ChainId | null | undefined): BigNumber {
  const { gears = [] } = selectFeeGearsByChain('ETHEREUM', chainId ?? '') ?? {};
  const prices = gears.map(({ maxFeePerGas, gasPrice }) => toBN(maxFeePerGas ?? gasPrice));
  return BigNumber.max(0, ...prices.filter((price) => price.isFinite()));
}

/** Far above the busiest times: in satoshi per byte, and in uatom for a unit of gas. */
export const MOST_SATOSHIS = 10_000;
export const MOST_UATOM = 1;
/** Below this a rate is taken for what is meant. */
const HARMLESS_SATOSHIS = 500;

/** Whether a rate of a coin of the Bitcoin family, in satoshi per byte, is far beyond all known levels. */
export function isBeyondLevels(chainType: ChainType, chainId: ChainId, rate: Numeric): boolean {
  const levels = selectFeeGearsByChain(chainType, chainId)?.gears ?? [];
  const highest = BigNumber.max(0, ...levels.map(({ feePrice }) => toBN(feePrice ?? 0)));
  return highest.gt(0) && toBN(rate).gt(highest.times(ABSURD_TIMES)) && toBN(rate).gt(HARMLESS_SATOSHIS);
}

const isBuiltIn = (chainId: ChainId | null | undefined) =>
  networks.some(({ caip2 }) => caip2 === genEthereumCaip2FromChainId(parseChainIdToNum(chainId)));

/**
 * A price of this or more isn't signed. The app's own networks never ask as much; others do where their coin is
 * worth next to nothing.
 */
export const getPriceLimit = (chainId: ChainId | null | undefined): BigNumber =>
  BigNumber.max(MAX_PRIORITY_FEE_LIMIT, isBuiltIn(chainId) ? 0 : getKnownPrice(chainId).times(ABSURD_TIMES));
