import { useEffect, useRef } from 'react';
import { ETHEREUM_BLOCK_GAS_LIMIT, ETHEREUM_DEFAULT_GAS_LIMIT } from '@/base/constants';
import { type BigNumber, type Numeric, toBN } from '@/base/math';
import type { BitcoinFamily } from '@/chains/bitcoin/family';
import { getEstimateTxSize } from '@/chains/bitcoin/helpers';
import type { CosmosFee } from '@/chains/cosmos/encoding';
import { isAtom } from '@/chains/cosmos/format';
import { createNetworkNode } from '@/chains/ethereum/networkNode';
import { toWei } from '@/chains/fees/eip1559';
import {
  ABSURD_TIMES,
  getKnownPrice,
  isBeyondLevels,
  MOST_SATOSHIS,
  MOST_UATOM,
} from '@/chains/fees/feeLimit';
import { isFeeExcessive } from '@/chains/filecoin/client';
import { estimateGas } from '@/features/Transfer/transactionData';
import type { NetworkRecord } from '@/store/models/types';
import type { CompletedFields } from '@/wallet/signer/signParameters';
import type { EthereumCall, TransactionParams } from '@/wallet/signRequest/signParams';

/** Below these, nothing is asked: the fee is small wherever it goes. */
const HARMLESS_PRICE = toWei(20);
export const HARMLESS_GAS = ETHEREUM_DEFAULT_GAS_LIMIT * ABSURD_TIMES;

interface Payment {
  network: NetworkRecord;
  sender: string;
  signParams: TransactionParams;
  fields: CompletedFields;
}

type PriceFields = { [Name in 'gasPrice' | 'maxFeePerGas']?: Numeric };

/** Of the node; where it can't be asked, of the levels that the app knows. */
async function findAskedPrice({ chainId, ...network }: NetworkRecord): Promise<BigNumber> {
  try {
    return await createNetworkNode(network).getGasPrice();
  } catch {
    return getKnownPrice(chainId);
  }
}

export async function isPriceAbsurd({
  network,
  fields,
}: Pick<Payment, 'network'> & { fields: PriceFields }): Promise<boolean> {
  const price = toBN(fields.maxFeePerGas ?? fields.gasPrice);
  return price.gt(HARMLESS_PRICE) && price.gt((await findAskedPrice(network)).times(ABSURD_TIMES));
}

async function isGasAbsurd({ network, sender, fields }: Payment, call: EthereumCall): Promise<boolean> {
  const gas = toBN(fields.gas);
  // What a call doesn't take comes back, and so little is no loss where all of it is taken.
  const most = gas.times(fields.maxFeePerGas ?? fields.gasPrice ?? Number.NaN);
  if (!gas.gt(HARMLESS_GAS) || most.lte(toBN(HARMLESS_PRICE).times(HARMLESS_GAS))) return false;
  const estimate = await estimateGas(network, sender, { ...call, data: fields.data }).catch(() => undefined);
  // What can't be estimated still has to fit into a block.
  return gas.gt(estimate ? toBN(estimate).times(ABSURD_TIMES) : ETHEREUM_BLOCK_GAS_LIMIT);
}

/** A page can name any rate and size: the coins tell how long the transaction gets. */
function isRateAbsurd(
  { network }: Payment,
  { chainType, outputs, fee, extra }: TransactionParams<BitcoinFamily>,
): boolean {
  const dataSize = (extra?.opReturn?.length ?? 0) / 2;
  const rate = toBN(fee).div(getEstimateTxSize(outputs.length) + dataSize);
  return rate.gt(MOST_SATOSHIS) || isBeyondLevels(chainType, network.chainId, rate);
}

/** What a fee in another coin is worth, nobody here knows. */
const isCosmosFeeAbsurd = ({ amount, gas }: CosmosFee): boolean =>
  amount.some((coin) => isAtom(coin.denom) && toBN(coin.amount).gt(toBN(gas).times(MOST_UATOM)));

async function isFeeAbsurd(payment: Payment): Promise<boolean> {
  const { signParams } = payment;
  if ('outputs' in signParams) return isRateAbsurd(payment, signParams);
  if (signParams.chainType === 'COSMOS') return isCosmosFeeAbsurd(signParams.fee);
  if (signParams.chainType === 'FILECOIN') return isFeeExcessive(signParams, signParams.baseFee);
  if (signParams.chainType !== 'ETHEREUM') return false;
  return (await Promise.all([isPriceAbsurd(payment), isGasAbsurd(payment, signParams)])).includes(true);
}

/**
 * Compares the fee with what the network asks while the user still reads, so that nobody waits for it later.
 * Answers whether the fields have a fee that must not be signed.
 */
export function useFeeCheck(payment: Payment, isReady: boolean) {
  const known = useRef(new Map<string, Promise<boolean>>()).current;
  const check = (fields: CompletedFields): Promise<boolean> => {
    const { gas, gasPrice, maxFeePerGas, data } = fields;
    const key = JSON.stringify([payment.sender, gas, gasPrice, maxFeePerGas, data]);
    const answer = known.get(key) ?? isFeeAbsurd({ ...payment, fields });
    known.set(key, answer);
    // What the network asks changes, and a node that gave no answer may give one at the next try.
    void answer.then((isAbsurd) => isAbsurd && known.delete(key));
    return answer;
  };
  useEffect(() => {
    if (isReady) void check(payment.fields);
  });
  return check;
}
