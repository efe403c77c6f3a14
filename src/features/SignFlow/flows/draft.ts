import type { Dispatch, SetStateAction } from 'react';
import { APPROVE_METHOD_ID, TRANSFER_METHOD_ID } from '@/base/constants';
import { is } from '@/base/is';
import { toBN } from '@/base/math';
import { isERC20TokenApprove } from '@/chains/ethereum/callData';
import type { SignFlowRequest } from '@/features/SignFlow/flowTypes';
import { toWhole } from '@/features/Transfer/transactionData';
import { genAssetTokenId } from '@/store/models/ids';
import type { NetworkRecord } from '@/store/models/types';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import type { CompletedFields } from '@/wallet/signer/signParameters';
import type { TransactionParams } from '@/wallet/signRequest/signParams';
import { HARMLESS_GAS } from './feeCheck';

export interface Fields extends CompletedFields {
  logo: string;
  /** The gas before the user changed it. */
  originGas?: string;
  /** -1 for a fee of the user's own. */
  gearIndex: number;
  customized: boolean;
  l1Fee?: string;
  /** What the network's node asks for a unit of gas, where the price follows from that. */
  nodePrice?: string;
}

/** A transaction that is being completed. All of it belongs to one network. */
export interface Draft {
  request: SignFlowRequest<TransactionParams>;
  /** What is asked of it where it is one of Ethereum. */
  asked: TransactionParams<'ETHEREUM'> | undefined;
  network: NetworkRecord;
  sender: string;
  fields: Fields;
  setFields: Dispatch<SetStateAction<Fields>>;
  change: (changes: Partial<Fields>) => void;
  /** Cancels the request. */
  close: () => void;
  /** Tells why the transaction can't be signed, and ends the request with the error. */
  refuse: (text: string, error: Error) => void;
  tellNoAnswer: () => void;
}

export const isGiven = (value: unknown) => !is.nil(value) && value !== '';

/**
 * Older pages name a few millions of gas by habit. Plain calls of tokens get what they take; another call could run
 * out of gas in a part of it, unnoticed.
 */
export function hasHabitualGas({ signParams, options }: Draft['request']): boolean {
  if (signParams.chainType !== 'ETHEREUM' || !options.asker) return false;
  const { data, gas } = signParams;
  const isPlain = [APPROVE_METHOD_ID, TRANSFER_METHOD_ID].some((id) => data?.startsWith(id));
  return isPlain && toBN(gas).gt(HARMLESS_GAS);
}

/** An approval is about the token that is called; of other requests the entry has found the token. */
function getFirstToken({ signParams, previewParams }: Draft['request']) {
  if (signParams.chainType !== 'ETHEREUM' || !isERC20TokenApprove(signParams.data)) return previewParams;
  const { chainType, chainId, to } = signParams;
  const id = genAssetTokenId({
    chainId,
    chainType,
    walletAddress: previewParams.from ?? '',
    tokenAddress: to ?? '',
  });
  return selectAssetTokenById(id) ?? {};
}

/** What the request names itself of the fields that the sheet completes. */
function getAskedFields(signParams: TransactionParams): CompletedFields {
  switch (signParams.chainType) {
    case 'ETHEREUM': {
      const { nonce, data, gas, gasPrice, maxFeePerGas, maxPriorityFeePerGas } = signParams;
      return {
        nonce,
        data,
        gas: toWhole(gas),
        gasPrice: toWhole(gasPrice),
        maxFeePerGas: toWhole(maxFeePerGas),
        maxPriorityFeePerGas: toWhole(maxPriorityFeePerGas),
      };
    }
    case 'FILECOIN':
      return { nonce: signParams.nonce };
    case 'COSMOS':
      return { sequence: signParams.sequence, accountNumber: signParams.accountNumber };
    default:
      return {};
  }
}

export function getFirstFields(request: Draft['request']): Fields {
  const { symbol, decimal } = getFirstToken(request);
  const { gearIndex = -1 } = request.previewParams;
  const asked = getAskedFields(request.signParams);
  const gas = hasHabitualGas(request) ? undefined : asked.gas;
  return {
    ...asked,
    gas,
    originGas: gas,
    symbol,
    decimal,
    logo: '',
    gearIndex,
    customized: gearIndex === -1,
  };
}
