import type { ChainId } from '@/base/caip2';
import { type ChainType, chainTypes, isEthereum, isFilecoin } from '@/base/chainTypes';
import { ADDRESS_FILECOIN } from '@/base/constants';
import { formatGasPrice as formatFeePerGas } from '@/base/format/fees';
import { formatAmount } from '@/base/format/numbers';
import { BigNumber, type Numeric, RoundingMode, toBN } from '@/base/math';
import { isEIP1559Tx } from '@/chains/fees/eip1559';
import { fetchFeeGears } from '@/chains/fees/fetchFeeGears';
import { fitToBalance } from '@/chains/fees/nodeFees';
import { calcFeeCap, FilecoinUnit } from '@/chains/filecoin/fees';
import { genAssetTokenId } from '@/store/models/ids';
import type { FeeGears } from '@/store/models/types';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import type { Tx } from '@/store/transactions/txRecord';
import type { TransactionOf } from '@/wallet/signer/requests';
import type { TransactionParams } from '@/wallet/signRequest/signParams';

/** What nodes ask of a replacement, and a little more. */
export const SPEEDUP_FEE_TIMES = 1.11;
const PREMIUM_TIMES = 1.25;
const FEE_CAP_TIMES = 1.1;

/** In whole base units. */
export interface SpeedFee {
  gasPrice?: string;
  maxFeePerGas?: string;
  maxPriorityFeePerGas?: string;
  gasPremium?: string;
  gasFeeCap?: string;
  baseFee?: string;
}

/** What an Ethereum transaction was signed with, as it is asked for once more. */
export function getEthereumFields({ chainId, rawSignParams }: Tx): TransactionParams<'ETHEREUM'> {
  const signed = rawSignParams as Partial<TransactionOf<'ETHEREUM'>> | null | undefined;
  // Older records hold null where a transaction names no type.
  return { chainId, ...signed, type: signed?.type ?? undefined, chainType: 'ETHEREUM' };
}

/** The same of a Filecoin transfer. */
export function getFilecoinFields({ chainId, rawSignParams }: Tx): TransactionParams<'FILECOIN'> {
  const { input, ...fields } = { ...rawSignParams } as unknown as TransactionOf<'FILECOIN'>;
  return { chainId, ...fields, ...input, chainType: 'FILECOIN' };
}

const toOptionalText = (amount: Numeric) => (amount === undefined ? undefined : String(amount));

export function getTxFee(tx: Tx): SpeedFee | undefined {
  if (isFilecoin(tx.chainType)) {
    const { gasPremium, gasFeeCap } = getFilecoinFields(tx);
    return { gasPremium, gasFeeCap };
  }
  if (!isEthereum(tx.chainType)) return undefined;
  const { gasPrice, maxFeePerGas, maxPriorityFeePerGas, type } = getEthereumFields(tx);
  return isEIP1559Tx({ maxFeePerGas, maxPriorityFeePerGas, type })
    ? {
        maxFeePerGas: toOptionalText(maxFeePerGas),
        maxPriorityFeePerGas: toOptionalText(maxPriorityFeePerGas),
      }
    : { gasPrice: toOptionalText(gasPrice) };
}

/** What one unit of gas costs, for people. */
export const formatFee = (fee: SpeedFee, chainType: ChainType): string =>
  isFilecoin(chainType)
    ? `${formatAmount(FilecoinUnit.AttoFIL(fee.gasFeeCap).toNanoFIL())} NanoFIL`
    : `${formatFeePerGas(fee.maxFeePerGas ?? fee.gasPrice)} GWEI`;

/** Without gears the raised fees stand alone. */
const findFeeGears = (chainType: ChainType, chainId: ChainId): Promise<FeeGears> =>
  fetchFeeGears(chainType, chainId).catch(() => ({ gears: [], defaultGear: 0 }));

const roundUp = (amount: BigNumber) => amount.integerValue(RoundingMode.ROUND_CEIL);
const toText = (amount: BigNumber) => amount.toFixed();

/** Raised by the factor, of nothing by one unit, and never below what others pay now. */
const raise = (fee: Numeric, times: number, current?: Numeric) =>
  roundUp(BigNumber.max(toBN(fee).times(times), toBN(fee).plus(1), toBN(current || 0)));

async function getHigherGasPrice(gasPrice: Numeric, chainId: ChainId): Promise<SpeedFee> {
  const { gears } = await findFeeGears(chainTypes.ETHEREUM, chainId);
  return { gasPrice: toText(raise(gasPrice, SPEEDUP_FEE_TIMES, gears[0]?.gasPrice)) };
}

async function getHigherFeePerGas(tx: Tx): Promise<SpeedFee> {
  const { maxFeePerGas, maxPriorityFeePerGas, value, gas } = getEthereumFields(tx);
  const chainId = tx.chainId ?? '';
  const feeGears = await findFeeGears(chainTypes.ETHEREUM, chainId);
  const payment = { chainId, from: tx.address ?? '', value, gas };
  const gear = fitToBalance({ ...feeGears.gears[0] }, { feeGears, gearIndex: 0 }, payment);
  const priorityFee = raise(maxPriorityFeePerGas, SPEEDUP_FEE_TIMES, gear.maxPriorityFeePerGas);
  const maxFee = raise(maxFeePerGas, SPEEDUP_FEE_TIMES, gear.maxFeePerGas);
  return {
    // Nodes refuse a priority fee above the whole.
    maxFeePerGas: toText(BigNumber.max(maxFee, priorityFee)),
    maxPriorityFeePerGas: toText(priorityFee),
  };
}

const getFilBalance = ({ chainId, address = '' }: Tx) => {
  const place = { chainType: chainTypes.FILECOIN, chainId, walletAddress: address };
  return selectAssetTokenById(genAssetTokenId({ ...place, tokenAddress: ADDRESS_FILECOIN }))?.balance;
};

async function getHigherGasPremium(tx: Tx): Promise<SpeedFee> {
  const { gasPremium, gasFeeCap } = getTxFee(tx) ?? {};
  const premium = roundUp(toBN(gasPremium).times(PREMIUM_TIMES).plus(1));
  const feeCap = raise(gasFeeCap, FEE_CAP_TIMES);
  const { gears, baseFee } = await findFeeGears(chainTypes.FILECOIN, tx.chainId ?? '');
  const [gear] = gears;
  if (!baseFee || !gear) {
    return { gasPremium: toText(premium), gasFeeCap: toText(BigNumber.max(feeCap, premium)) };
  }
  const newPremium = roundUp(BigNumber.max(premium, toBN(gear.gasPrice ?? 1)));
  const { value, gasLimit } = getFilecoinFields(tx);
  const newCap = calcFeeCap({
    price: newPremium.plus(baseFee),
    baseFee,
    gasLimit: String(gasLimit),
    available: toBN(getFilBalance(tx)).minus(toBN(value)),
  });
  return {
    gasPremium: toText(newPremium),
    gasFeeCap: toText(roundUp(BigNumber.max(feeCap, newCap))),
    baseFee,
  };
}

/** The fee that a replacement of the transaction needs. */
export async function getHigherFee(tx: Tx): Promise<SpeedFee | undefined> {
  if (isFilecoin(tx.chainType)) return getHigherGasPremium(tx);
  const fee = getTxFee(tx);
  if (!fee) return undefined;
  return fee.maxFeePerGas ? getHigherFeePerGas(tx) : getHigherGasPrice(fee.gasPrice, tx.chainId ?? '');
}
