/*
 * Turns the fee stored in a transaction into text with the coin's symbol and, for some chains, a
 * formula of rate times size. The chain type picks a formatter from a table, and the formatters
 * read the fee through one helper because records store it in different shapes. Units differ by
 * chain: some fees are divided by the coin's decimals, some by a fixed unit of the chain, and
 * Filecoin's is shown as it stands.
 */
import { findByChain, type WalletChainType } from '@/base/chainTypes';
import { formatGas, formatGasPrice } from '@/base/format/fees';
import { fromDecimalToUnit } from '@/base/format/numbers';
import { type BigNumber, type Numeric, toBN } from '@/base/math';
import { satoshisToBitcoin } from '@/chains/bitcoin/helpers';
import { atoms } from '@/chains/cosmos/format';
import { formatFeeRange, isEIP1559Tx } from '@/chains/fees/eip1559';
import { isOptimistic } from '@/chains/fees/optimism';
import { shannonsToCkb } from '@/chains/nervos/builder';
import type { Tx } from '@/store/transactions/txRecord';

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
  // The null check is needed because typeof null is "object" too, and `in` throws on null below.
  // Plain numbers and texts pass through unchanged.
  if (typeof fee !== 'object' || fee === null) return fee;
  // Cosmos fees hold a list of coins, of which the first counts; others hold a total. A null or
  // empty list gives '0', so the fee reads as zero and not as NaN.
  return ('amount' in fee ? fee.amount?.[0]?.amount : fee.total) ?? '0';
}

function formatEthereumFee(tx: Tx, coin: FeeCoin): MinerFee {
  const { gas, gasUsed, gasPrice, type, ...rates } = tx;
  const { baseFeePerGas, maxFeePerGas, maxPriorityFeePerGas } = rates;
  const isEIP1559 = isEIP1559Tx({ maxFeePerGas, maxPriorityFeePerGas, type });
  // Until the gas used is known, an EIP-1559 payment has no exact fee, so a range from the
  // expected to the highest price is shown. Once it is known, the stored fee is used.
  if (isEIP1559 && !gasUsed) {
    const range = { gas, baseFeePerGas, maxFeePerGas, maxPriorityFeePerGas, ...coin };
    return { value: formatFeeRange({ ...range, price: 0, fiatSymbol: '' }).tokenFee };
  }
  // The formula is shown only where price times gas gives the whole fee. On an optimistic rollup a
  // part for the main chain is added, and under EIP-1559 the legacy gas price doesn't describe the
  // rate.
  const hasFormula = gasUsed && !isEIP1559 && !isOptimistic(tx.chainType, tx.chainId);
  return {
    value: `${fromDecimalToUnit(readAmount(tx), coin.decimal).toFixed()} ${coin.symbol}`,
    formula: hasFormula
      ? `GasPrice(${formatGasPrice(gasPrice ?? 0)} GWEI) * Gas(${formatGas(gasUsed)})`
      : undefined,
  };
}

type Formatter = (tx: Tx, coin: FeeCoin) => MinerFee | undefined;

/**
 * toFixed without places writes out small amounts in full: 0.0000001 would otherwise become 1e-7.
 */
const inCoin = (amount: BigNumber, { symbol }: FeeCoin) => `${amount.toFixed()} ${symbol}`;

const formatBitcoinFee: Formatter = (tx, coin) => {
  const fee = readAmount(tx);
  const { vsize } = tx;
  // A missing or zero size leaves the rate falsy, which avoids the division and drops the formula.
  // With a fee of 2260 and 226 bytes the rate is "10.00".
  const rate = vsize && toBN(fee).div(vsize).toFormat(2);
  return {
    value: inCoin(satoshisToBitcoin(fee), coin),
    formula: rate ? `${rate} sat/b * ${vsize} bytes` : undefined,
  };
};

const formatNervosFee: Formatter = (tx, coin) => {
  const fee = readAmount(tx);
  const { vsize } = tx;
  // The rate is counted per 1000 bytes: 1000 shannons * 1000 / 500 bytes = 2000 shannons, shown as
  // 0.00002 CKB/KB. The multiplication comes before the division, and the result is cut to 8
  // places, as a shannon is 10^-8 CKB.
  const rate = vsize && shannonsToCkb(toBN(fee).times(1000).div(vsize)).decimalPlaces(PLACES).toFixed();
  return {
    value: inCoin(shannonsToCkb(fee), coin),
    formula: rate ? `${rate} CKB/KB * ${toBN(vsize).div(1000).toFixed()} KB` : undefined,
  };
};

const formatSubstrateFee: Formatter = (tx, coin) => ({
  value: inCoin(fromDecimalToUnit(readAmount(tx), coin.decimal), coin),
});

/** EOS and Tron transactions have no fee of their own. */
const formatters: Record<WalletChainType, Formatter | null> = {
  ETHEREUM: formatEthereumFee,
  BITCOIN: formatBitcoinFee,
  LITECOIN: formatBitcoinFee,
  BITCOINCASH: formatBitcoinFee,
  EOS: null,
  COSMOS: (tx, coin) => ({ value: inCoin(atoms(readAmount(tx)), coin) }),
  TRON: null,
  NERVOS: formatNervosFee,
  KUSAMA: formatSubstrateFee,
  POLKADOT: formatSubstrateFee,
  // The fee is already in whole coins here, so converting it would make it far too small.
  FILECOIN: (tx, { symbol }) => ({ value: `${readAmount(tx)} ${symbol}` }),
  // The decimals come from the transaction, not from the coin: a fee of 1 with 7 decimals gives
  // 0.0000001.
  TEZOS: (tx, coin) => ({ value: inCoin(fromDecimalToUnit(readAmount(tx), tx.decimal), coin) }),
};

/** The fee of a transaction for people; nothing for chains without one. */
export const formatMinerFee = (tx: Tx, coin: FeeCoin): MinerFee | undefined =>
  findByChain(formatters, tx.chainType)?.(tx, coin);
