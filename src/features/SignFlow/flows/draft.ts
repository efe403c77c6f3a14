import type { Dispatch, SetStateAction } from 'react';
import { isEthereum } from '@/base/chainTypes';
import { is } from '@/base/is';
import { isERC20TokenApprove } from '@/chains/ethereum/callData';
import type { SignFlowRequest } from '@/features/SignFlow/flowTypes';
import { genAssetTokenId } from '@/store/models/ids';
import type { NetworkRecord } from '@/store/models/types';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import type { CompletedFields } from '@/wallet/signer/signParameters';
import { toWhole } from './transactionData';

export interface Fields extends CompletedFields {
  logo: string;
  /** The gas before the user changed it. */
  originGas?: string;
  /** -1 for a fee of the user's own. */
  gearIndex: number;
  customized: boolean;
  l1Fee?: string;
}

/** A transaction that is being completed. All of it belongs to one network. */
export interface Draft {
  request: SignFlowRequest;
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

/** An approval is about the token that is called; of other requests the entry has found the token. */
function getFirstToken({ signParams, previewParams }: SignFlowRequest) {
  const { chainType, chainId, data, to } = signParams;
  if (!isEthereum(chainType) || !isERC20TokenApprove(data)) return previewParams;
  const id = genAssetTokenId({
    chainId,
    chainType,
    walletAddress: previewParams.from ?? '',
    tokenAddress: to ?? '',
  });
  return selectAssetTokenById(id) ?? {};
}

export function getFirstFields(request: SignFlowRequest): Fields {
  const { nonce, gas, gasPrice, maxFeePerGas, maxPriorityFeePerGas, data, ...others } = request.signParams;
  const { symbol, decimal } = getFirstToken(request);
  const gearIndex = request.previewParams.gearIndex ?? -1;
  return {
    nonce,
    gas: toWhole(gas),
    originGas: toWhole(gas),
    gasPrice: toWhole(gasPrice),
    maxFeePerGas: toWhole(maxFeePerGas),
    maxPriorityFeePerGas: toWhole(maxPriorityFeePerGas),
    data,
    sequence: others.sequence as Fields['sequence'],
    accountNumber: others.accountNumber as Fields['accountNumber'],
    symbol,
    decimal,
    logo: '',
    gearIndex,
    customized: gearIndex === -1,
  };
}
