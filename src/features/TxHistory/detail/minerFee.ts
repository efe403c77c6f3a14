import {
  isBitcoinLike,
  isCosmos,
  isEthereum,
  isFilecoin,
  isNervos,
  isSubstrate,
  isTezos,
} from '@/base/chainTypes';
import { formatGas, formatGasPrice } from '@/base/format/fees';
import { fromDecimalToUnit } from '@/base/format/numbers';
import { type Numeric, toBN } from '@/base/math';
import { satoshisToBitcoin } from '@/chains/bitcoin/helpers';
import { atoms } from '@/chains/cosmos/format';
import { formatFeeRange, isEIP1559Tx } from '@/chains/fees/eip1559';
import { isOptimistic } from '@/chains/fees/optimism';
import { shannonsToCkb } from '@/chains/nervos/builder';
import type { Tx } from '@/store/transactions/transactions';

/** The coin that fees are paid in. */
export interface FeeCoin {
  decimal: number;
  symbol: string;
}

export interface MinerFee {
  value: string;
  /** How the fee comes about. */
  formula?: string;
}

const PLACES = 8;

/** Records of several origins: some hold the amount, others what makes it up. */
function readAmount({ fee }: Tx): Numeric {
  if (typeof fee !== 'object' || fee === null) return fee;
  const { total, amount } = fee as { total?: string; amount?: { amount?: string }[] };
  return total ?? amount?.[0]?.amount ?? '0';
}

type GasFields = Record<
  'gas' | 'gasUsed' | 'gasPrice' | 'baseFeePerGas' | 'maxFeePerGas' | 'maxPriorityFeePerGas' | 'type',
  Numeric
>;

function formatEthereumFee(tx: Tx, coin: FeeCoin): MinerFee {
  const { gas, gasUsed, gasPrice, type, ...rates } = tx as Tx & GasFields;
  const { baseFeePerGas, maxFeePerGas, maxPriorityFeePerGas } = rates;
  const isEIP1559 = isEIP1559Tx({ maxFeePerGas, maxPriorityFeePerGas, type });
  if (isEIP1559 && !gasUsed) {
    const range = { gas, baseFeePerGas, maxFeePerGas, maxPriorityFeePerGas, ...coin };
    return { value: formatFeeRange({ ...range, price: 0, fiatSymbol: '' }).tokenFee };
  }
  const hasFormula = gasUsed && !isEIP1559 && !isOptimistic(tx.chainType, tx.chainId);
  return {
    value: `${fromDecimalToUnit(readAmount(tx), coin.decimal).toFixed()} ${coin.symbol}`,
    formula: hasFormula
      ? `GasPrice(${formatGasPrice(gasPrice ?? 0)} GWEI) * Gas(${formatGas(gasUsed)})`
      : undefined,
  };
}

/** The fee of a transaction for people; nothing for chains without one. */
export function formatMinerFee(tx: Tx, coin: FeeCoin): MinerFee | undefined {
  const { chainType } = tx;
  const fee = readAmount(tx);
  const vsize = tx.vsize as Numeric;
  const inCoin = (amount: { toFixed(): string }) => `${amount.toFixed()} ${coin.symbol}`;

  if (isEthereum(chainType)) return formatEthereumFee(tx, coin);
  if (isBitcoinLike(chainType)) {
    const rate = vsize && toBN(fee).div(vsize).toFormat(2);
    return {
      value: inCoin(satoshisToBitcoin(fee)),
      formula: rate ? `${rate} sat/b * ${vsize} bytes` : undefined,
    };
  }
  if (isNervos(chainType)) {
    const rate = vsize && shannonsToCkb(toBN(fee).times(1000).div(vsize)).decimalPlaces(PLACES).toFixed();
    return {
      value: inCoin(shannonsToCkb(fee)),
      formula: rate ? `${rate} CKB/KB * ${toBN(vsize).div(1000).toFixed()} KB` : undefined,
    };
  }
  if (isCosmos(chainType)) return { value: inCoin(atoms(fee)) };
  if (isSubstrate(chainType)) return { value: inCoin(fromDecimalToUnit(fee, coin.decimal)) };
  if (isTezos(chainType)) return { value: inCoin(fromDecimalToUnit(fee, tx.decimal as number)) };
  return isFilecoin(chainType) ? { value: `${fee} ${coin.symbol}` } : undefined;
}
