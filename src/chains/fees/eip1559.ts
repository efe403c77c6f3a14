import { type ChainId, isEqualChainId } from '@/base/caip2';
import { isEthereum } from '@/base/chainTypes';
import { formatFee } from '@/base/format/fees';
import { PLACEHOLDER_VALUE } from '@/base/format/numbers';
import { type Numeric, toBN } from '@/base/math';
import type { FeeGears } from '@/store/models/types';

/** Stands between the two ends of a fee range. */
export const FEE_SYMLINK = '~';

/** Transaction types of EIP-2718. */
export const TX_ENVELOPE_TYPES = { LEGACY: 0, EIP1559: 2 } as const;

/** The EVM networks that take a priority fee. */
export const CHAIN_ID_SUPPORTED: readonly number[] = [1, 5, 100, 137, 80001, 43113, 43114];

/** In wei; a price of this or more is taken for a mistake. */
export const MAX_PRIORITY_FEE_LIMIT = 10_000_000_000_000;

interface FeeRange {
  gas?: Numeric;
  baseFeePerGas?: Numeric;
  maxFeePerGas?: Numeric;
  maxPriorityFeePerGas?: Numeric;
  decimal: number;
  symbol: string;
  price?: Numeric;
  fiatSymbol?: string;
}

/** The fee in the coin and in fiat money, from what it will be by now to what it can become at most. */
export function formatFeeRange({
  gas = '0',
  baseFeePerGas,
  maxFeePerGas,
  maxPriorityFeePerGas,
  ...coin
}: FeeRange): { tokenFee: string; fiatFee: string } {
  if (!maxFeePerGas) return { tokenFee: `0 ${coin.symbol}`, fiatFee: PLACEHOLDER_VALUE };
  const formatAt = (feePerGas: Numeric) => formatFee({ price: undefined, ...coin, gas, feePerGas });

  const high = formatAt(maxFeePerGas);
  const lowRate = toBN(baseFeePerGas).plus(toBN(maxPriorityFeePerGas || 0));
  if (!lowRate.isLessThan(toBN(maxFeePerGas))) return high;

  const low = formatAt(lowRate);
  const join = (from: string, to: string) => `${from} ${FEE_SYMLINK} ${to}`;
  return {
    tokenFee: join(low.tokenFee, high.tokenFee),
    fiatFee: low.fiatFee === high.fiatFee ? low.fiatFee : join(low.fiatFee, high.fiatFee),
  };
}

const GWEI_DECIMALS = 9;

export const toGwei = (wei: Numeric) => toBN(wei).shiftedBy(-GWEI_DECIMALS).toFixed();
export const toWei = (gwei: Numeric) => toBN(gwei).shiftedBy(GWEI_DECIMALS).toFixed();

export function getFeePerGasFromGears(
  feeGears: Pick<FeeGears, 'gears'> | null | undefined,
  level: number,
): { maxFeePerGas?: string; maxPriorityFeePerGas?: string } {
  const { maxFeePerGas, maxPriorityFeePerGas } = feeGears?.gears?.[level] ?? {};
  return { maxFeePerGas, maxPriorityFeePerGas };
}

export const isEIP1559Supported = (chainType: unknown, chainId: ChainId | null | undefined) =>
  isEthereum(chainType) && CHAIN_ID_SUPPORTED.some((supported) => isEqualChainId(supported, chainId));

export function isEIP1559Tx(
  tx: { maxFeePerGas?: unknown; maxPriorityFeePerGas?: unknown; type?: unknown } | null | undefined,
): boolean {
  const isGiven = (fee: unknown) => fee !== undefined && fee !== null;
  if (!tx) return false;
  if (isGiven(tx.maxFeePerGas) && isGiven(tx.maxPriorityFeePerGas)) return true;
  return Number(tx.type) === TX_ENVELOPE_TYPES.EIP1559;
}
