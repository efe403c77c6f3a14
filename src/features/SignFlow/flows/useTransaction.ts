import { useMemo, useRef, useState } from 'react';
import { isBitcoinLike, isCosmos, isFilecoin } from '@/base/chainTypes';
import { chainClients } from '@/chains/chainClients';
import { cosmosClient } from '@/chains/cosmos/client';
import { isERC20TokenApprove } from '@/chains/ethereum/callData';
import { toFailureText } from '@/chains/failures/failureText';
import { fitReserve, fitToBalance } from '@/chains/fees/nodeFees';
import { useLoader } from '@/features/Common/useLoader';
import type { SignFlowHandle } from '@/features/SignFlow/flowTypes';
import { describeToken, isPositive } from '@/features/Transfer/transactionData';
import { t } from '@/i18n/translate';
import { selectFeeGearsByChain } from '@/store/localData/globalSelectors';
import { genAssetTokenId } from '@/store/models/ids';
import { dispatch } from '@/store/storeAccessor';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { showAlert } from '@/ui/dialog/showAlert';
import type { CompletedFields } from '@/wallet/signer/signParameters';
import type { TransactionParams } from '@/wallet/signRequest/signParams';
import { updateBatchAssetTokenBalanceChunk } from '@/wallet/tokens/tokenActions';
import { type Draft, type Fields, getFirstFields, hasHabitualGas, isGiven } from './draft';
import { useFeeCheck } from './feeCheck';
import { useGasFee } from './useGasFee';
import { useNonce } from './useNonce';

/** Tells the first problem alone: a node that can't be reached fails every question. */
function useProblem({ request, isClosing }: SignFlowHandle) {
  const [problem, setProblem] = useState('');
  const hasTold = useRef(false);
  const tell = (text: string) => {
    if (isClosing() || hasTold.current) return;
    hasTold.current = true;
    showAlert(null, text);
    setProblem(text);
  };
  return {
    problem,
    tellNoAnswer: () => tell(t('invalid_response')),
    refuse: (text: string, error: Error) => {
      tell(text);
      request.options._rejectFn?.(error);
    },
  };
}

/** Completes the account's sequence; tells whether it is complete. */
function useCosmosSequence({ request, sender, fields, change, tellNoAnswer }: Draft): boolean {
  const isComplete = [fields.sequence, fields.accountNumber].every((value) => isGiven(value) && value !== 0);
  useLoader(isCosmos(request.signParams.chainType) && !isComplete ? sender : null, {
    load: () => cosmosClient.getAccount(sender),
    apply: ({ sequence, account_number }) => change({ sequence, accountNumber: account_number }),
    fail: tellNoAnswer,
  });
  return isComplete;
}

/** Completes the bytes of a Substrate payload; tells whether they are there. */
function useSubstrateBytes({ request: { signParams }, fields, change, refuse }: Draft): boolean {
  const payload =
    signParams.chainType === 'KUSAMA' || signParams.chainType === 'POLKADOT' ? signParams : undefined;
  useLoader(payload?.chainType, {
    load: async () => {
      if (!payload) return undefined;
      const { chainType } = payload;
      return chainClients[chainType].payloadToRaw({ chainType, payload });
    },
    apply: (rawData) => change({ rawData }),
    fail: (error) => refuse(toFailureText(error), error),
  });
  return !payload || fields.rawData !== undefined;
}

/** The token whose name and decimals the wallet doesn't know, or whose logo an approval shows. */
function getUnknownToken({ asked, request: { previewParams } }: Draft) {
  if (!asked) return undefined;
  if (isERC20TokenApprove(asked.data)) return asked.to;
  return previewParams._noLocalAssetToken ? previewParams.contractAddress : undefined;
}

/** Completes what is known of the token, and reads the sender's balance of it anew. */
function useToken(draft: Draft): void {
  const { request, network, sender, change } = draft;
  const unknownToken = getUnknownToken(draft);
  useLoader(unknownToken, {
    load: () => describeToken(network, unknownToken ?? ''),
    apply: ({ symbol, decimal, logo }) =>
      change({
        ...(symbol && { symbol }),
        ...(decimal !== undefined && { decimal }),
        ...(logo && { logo }),
      }),
  });

  useLoader(sender, {
    load: async () => {
      const { chainId } = network;
      const { chainType } = request.signParams;
      const { contractAddress: tokenAddress = '' } = request.previewParams;
      const id = genAssetTokenId({ chainId, chainType, walletAddress: sender, tokenAddress });
      const token = selectAssetTokenById(id);
      if (token) await dispatch(updateBatchAssetTokenBalanceChunk([token]));
    },
  });
}

/**
 * Completes a transaction before it can show: the sender's nonce or sequence, gas, fees and token. All of it
 * belongs to the one network of the sheet. `isSigned`: the sheet has done its work.
 */
export function useTransaction(flow: SignFlowHandle<string, TransactionParams>, isSigned: boolean) {
  const { request, network, wallet, close } = flow;
  const { signParams, previewParams } = request;
  const asked = signParams.chainType === 'ETHEREUM' ? signParams : undefined;
  const sender = wallet?.address ?? previewParams.from ?? '';

  const [chosen, setFields] = useState(() => getFirstFields(request));
  const { chainId } = network;
  const payment = { chainId, from: sender, value: asked?.value, gas: chosen.gas };
  const { nodePrice, gearIndex } = chosen;
  const gasPrice = nodePrice ? fitReserve(nodePrice, payment) : chosen.gasPrice;
  const priced = useMemo(() => ({ ...chosen, gasPrice }), [chosen, gasPrice]);
  const fields = fitToBalance(
    priced,
    { feeGears: selectFeeGearsByChain(signParams.chainType, chainId), gearIndex },
    payment,
  );
  const change = (changes: Partial<Fields>) => setFields((current) => ({ ...current, ...changes }));
  const { problem, refuse, tellNoAnswer } = useProblem(flow);
  const draft: Draft = {
    request,
    asked,
    network,
    sender,
    fields,
    setFields,
    change,
    close,
    refuse,
    tellNoAnswer,
  };

  const { getOwnNonce, ...nonce } = useNonce(draft, isSigned ? undefined : wallet);
  const { isPriced, ...fee } = useGasFee(draft);
  const hasSequence = useCosmosSequence(draft);
  const hasBytes = useSubstrateBytes(draft);
  useToken(draft);

  const isComplete = isCosmos(signParams.chainType) ? hasSequence : asked ? isPriced : hasBytes;
  const { chainType } = signParams;
  const hasOwnFee = isBitcoinLike(chainType) || isCosmos(chainType) || isFilecoin(chainType);
  const isFeeLimited = asked !== undefined || hasOwnFee;
  const isFeeAbsurd = useFeeCheck({ network, sender, signParams, fields }, isFeeLimited && isComplete);

  return {
    ...nonce,
    ...fee,
    fields,
    change,
    /** Why the transaction can't be signed. */
    problem,
    isComplete,
    /** Whether the fee of these fields is far beyond what the network asks. */
    isFeeAbsurd: async (confirmed: CompletedFields) => isFeeLimited && isFeeAbsurd(confirmed),

    /** Nothing that was read for one sender may be signed for another. */
    startAnew(address: string) {
      change({
        nonce: getOwnNonce(address),
        ...((hasHabitualGas(request) || !isPositive(asked?.gas)) && { gas: undefined, originGas: undefined }),
      });
    },
  };
}
