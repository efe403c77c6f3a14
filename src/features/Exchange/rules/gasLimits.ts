import { fromDecimalToUnit } from '@/base/format/numbers';
import { type Numeric, toBN } from '@/base/math';
import { marketApi } from '@/services/api/market';
import { getEstimatedGasLimitRequest } from '@/services/exchange/quandrelApi';
import type { TradableToken } from '@/services/exchange/types';
import { calculateMinerFee, isAMM, isPMMV5 } from './orderMath';
import type { GasPrices, MakerOrder } from './types';

export const DEFAULT_GAS_LIMIT = 500000;
export const DEFAULT_APPROVAL_GAS_LIMIT = 100000;
const ETH_DECIMALS = 18;

export type EstimatedGasLimits = Partial<
  Record<'pmm' | 'uniswap' | 'sushiswap' | 'bufferFactor', number | undefined>
>;

interface Pair {
  makerToken?: Pick<TradableToken, 'contractAddress'> | null;
  takerToken?: Pick<TradableToken, 'contractAddress'> | null;
}

/** Nothing while the pair is incomplete or the exchange has no estimate. */
export async function getEstimatedGasLimits({
  makerToken,
  takerToken,
}: Pair): Promise<EstimatedGasLimits | undefined> {
  const sold = makerToken?.contractAddress;
  const bought = takerToken?.contractAddress;
  if (!sold || !bought) return undefined;
  // The exchange's maker is the market maker, who sells what the user buys.
  const query = { makerAssetAddress: bought, takerAssetAddress: sold };
  return getEstimatedGasLimitRequest(query).catch(() => undefined);
}

/** For showing and checking fees only: it need not be a whole number. */
export function getEstimatedGasLimitPerProtocol({
  gasLimits,
  protocol,
}: {
  gasLimits?: EstimatedGasLimits | null;
  protocol?: string;
}): number {
  const { pmm = 0, uniswap = 0, sushiswap = 0, bufferFactor } = gasLimits ?? {};
  const buffer = (gas: number) =>
    toBN(gas)
      .times(bufferFactor || 1)
      .toNumber();
  const byMarketMaker = pmm === DEFAULT_GAS_LIMIT ? pmm : buffer(pmm);
  const byPool = buffer(Math.max(uniswap, sushiswap));

  if (isPMMV5(protocol) && byMarketMaker) return byMarketMaker;
  if (isAMM(protocol) && byPool) return byPool;
  return Math.max(byMarketMaker, byPool) || DEFAULT_GAS_LIMIT;
}

export async function getEstimatedGasLimit({
  makerOrder,
  ...pair
}: Pair & { makerOrder?: Pick<MakerOrder, 'protocol'> | null }): Promise<number> {
  const gasLimits = await getEstimatedGasLimits(pair);
  return getEstimatedGasLimitPerProtocol({ gasLimits, protocol: makerOrder?.protocol });
}

/** In ETH, at the highest fee if one is given, else at the gas price; NaN while neither is known. */
export async function calcGasFee({
  gasLimit,
  needApprove,
  ...gasPrices
}: GasPrices & { gasLimit: Numeric; needApprove?: boolean }): Promise<number> {
  const gas = toBN(gasLimit).plus(needApprove ? DEFAULT_APPROVAL_GAS_LIMIT : 0);
  return fromDecimalToUnit(calculateMinerFee(gas, gasPrices), ETH_DECIMALS).toNumber();
}

/** Nothing for a token without a market price. */
export async function getTokenUnitPrice(address: string): Promise<number | undefined> {
  const [first] = await marketApi.getPrices([{ chainType: 'ETHEREUM', address }]);
  const price = toBN(first?.price);
  return price.isFinite() ? price.toNumber() : undefined;
}

export async function getTokenValue(address: string, amount: Numeric): Promise<number | undefined> {
  const price = await getTokenUnitPrice(address);
  return price === undefined ? undefined : toBN(amount).times(price).toNumber();
}
