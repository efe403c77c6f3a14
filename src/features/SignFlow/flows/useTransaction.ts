import { useEffect, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { isCosmos, isEthereum } from '@/base/chainTypes';
import { is } from '@/base/is';
import { cosmosClient } from '@/chains/cosmos/client';
import { isERC20TokenApprove } from '@/chains/ethereum/callData';
import { toFailureText } from '@/chains/failures/failureText';
import { isEIP1559Tx } from '@/chains/fees/eip1559';
import { calcTotalFee, isOptimistic } from '@/chains/fees/optimism';
import type { SignFlowHandle, SignFlowRequest } from '@/features/SignFlow/flowTypes';
import type { FeeChoice } from '@/features/Transfer/fee/types';
import { t } from '@/i18n/translate';
import { analytics } from '@/services/analytics/analytics';
import { selectFeeGearsByChain } from '@/store/localData/globalSelectors';
import { genAssetTokenId } from '@/store/models/ids';
import type { RootState } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { getNextContinuedNonce } from '@/store/transactions/nonce';
import { showAlert } from '@/ui/dialog/showAlert';
import { updateBatchAssetTokenBalanceChunk } from '@/wallet/tokens/tokenActions';
import { useFeeCheck } from './feeCheck';
import { findBlockingTx } from './pendingTransactions';
import type { TransactionFields } from './signParameters';
import {
  describeToken,
  estimateGas,
  findGear,
  getGearFees,
  isPositive,
  loadFees,
  loadL1Fee,
  readNonce,
  toWhole,
} from './transactionData';
import { useLoader } from './useLoader';

interface Fields extends TransactionFields {
  logo: string;
  /** The gas before the user changed it. */
  originGas?: string;
  /** -1 for a fee of the user's own. */
  gearIndex: number;
  customized: boolean;
  l1Fee?: string;
}

const isGiven = (value: unknown) => !is.nil(value) && value !== '';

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

function getFirstFields(request: SignFlowRequest): Fields {
  const { nonce, gas, gasPrice, maxFeePerGas, maxPriorityFeePerGas, data, ...others } = request.signParams;
  const { symbol, decimal } = getFirstToken(request);
  const gearIndex = (request.previewParams.gearIndex as number | undefined) ?? -1;
  return {
    nonce,
    gas: toWhole(gas),
    originGas: toWhole(gas),
    gasPrice: toWhole(gasPrice),
    maxFeePerGas: toWhole(maxFeePerGas),
    maxPriorityFeePerGas: toWhole(maxPriorityFeePerGas),
    data,
    sequence: others.sequence,
    accountNumber: others.accountNumber,
    symbol,
    decimal,
    logo: '',
    gearIndex,
    customized: gearIndex === -1,
  };
}

/** The token whose name and decimals the wallet doesn't know, or whose logo an approval shows. */
function getUnknownToken({ signParams, previewParams }: SignFlowRequest) {
  if (!isEthereum(signParams.chainType)) return undefined;
  if (isERC20TokenApprove(signParams.data)) return signParams.to;
  return previewParams._noLocalAssetToken ? previewParams.contractAddress : undefined;
}

/**
 * Completes a transaction before it can show: the sender's nonce or sequence, gas, fees and token. All of it
 * belongs to the one network of the sheet. `isSigned`: the sheet has done its work.
 */
export function useTransaction(flow: SignFlowHandle, isSigned: boolean) {
  const { request, network, wallet } = flow;
  const { signParams, previewParams, options } = request;
  const { chainType } = signParams;
  const { chainId } = network;
  const isOnEthereum = isEthereum(chainType);
  const isEIP1559 = isEIP1559Tx(signParams);
  const sender = wallet?.address ?? previewParams.from ?? '';

  const [fields, setFields] = useState(() => getFirstFields(request));
  const [nonceRound, setNonceRound] = useState(0);
  const [problem, setProblem] = useState('');
  const change = (changes: Partial<Fields>) => setFields((current) => ({ ...current, ...changes }));

  // A node that can't be reached fails every question.
  const hasTold = useRef(false);
  const tell = (text: string) => {
    if (flow.isClosing() || hasTold.current) return;
    hasTold.current = true;
    showAlert(null, text);
    setProblem(text);
  };
  const refuse = (text: string, error: Error) => {
    tell(text);
    options._rejectFn?.(error);
  };
  const tellNoAnswer = () => tell(t('invalid_response'));

  // The request's own nonce is that of the sender which it names.
  const getOwnNonce = (address: string) =>
    isUpperCaseEqual(address, previewParams.from) ? signParams.nonce : undefined;
  const isNonceOpen = isOnEthereum && !isGiven(getOwnNonce(sender));
  useLoader(isNonceOpen ? `${sender} ${nonceRound}` : null, {
    load: () => readNonce(network, sender, signParams),
    apply: (nonce) => change({ nonce }),
    fail: (error) =>
      error.message === 'transaction_was_already_imported' ? refuse(t(error.message), error) : tellNoAnswer(),
  });

  useLoader(isOnEthereum && !isPositive(signParams.gas) ? sender : null, {
    load: () => estimateGas(network, sender, signParams),
    apply: (gas) => change({ gas, originGas: gas }),
    fail: (error) => refuse(`${t('estimate_gas_failed')}\n\n${toFailureText(error)}`, error),
  });

  useLoader(isOnEthereum ? 'fees' : null, {
    load: () => loadFees(network, signParams),
    apply: (fees) => fees && change({ ...fees, customized: false }),
    fail: (error) => {
      error.message = `getGasPrice: ${toFailureText(error)}`;
      refuse(error.message, error);
    },
  });

  const hasSequence = [fields.sequence, fields.accountNumber].every((value) => isGiven(value) && value !== 0);
  useLoader(isCosmos(chainType) && !hasSequence ? sender : null, {
    load: () => cosmosClient.getAccount(sender),
    apply: ({ sequence, account_number }) => change({ sequence, accountNumber: account_number }),
    fail: tellNoAnswer,
  });

  const unknownToken = getUnknownToken(request);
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
      const { contractAddress: tokenAddress = '' } = previewParams;
      const token = selectAssetTokenById(
        genAssetTokenId({ chainId, chainType, walletAddress: sender, tokenAddress }),
      );
      if (token) await dispatch(updateBatchAssetTokenBalanceChunk([token]));
    },
  });

  // Fees that a gear stands for follow it.
  const feeGears = useSelector((state: RootState) => selectFeeGearsByChain(state, chainType, chainId));
  const shownGears = useRef(feeGears?.updatedAt);
  useEffect(() => {
    if (!feeGears || feeGears.updatedAt === shownGears.current) return;
    shownGears.current = feeGears.updatedAt;
    if (!isEIP1559) return;
    setFields((current) => {
      if (current.gearIndex === -1) return current;
      const gearIndex = findGear(feeGears, current.gearIndex);
      const fees = getGearFees(feeGears, gearIndex, isEIP1559);
      return fees ? { ...current, ...fees, gearIndex } : current;
    });
  }, [feeGears, isEIP1559]);

  const price = isEIP1559 ? fields.maxPriorityFeePerGas && fields.maxFeePerGas : fields.gasPrice;
  const hasL1Fee = isOptimistic(chainType, chainId) && !isGiven(previewParams.fee ?? signParams.fee);
  const isPriced = isGiven(fields.nonce) && Boolean(fields.gas && price);
  useLoader(hasL1Fee && isPriced ? [fields.nonce, fields.gas, price, fields.data].join(' ') : null, {
    load: () => loadL1Fee(network, signParams, fields),
    apply: (l1Fee) => change({ l1Fee }),
    fail: () => fields.l1Fee === undefined && tellNoAnswer(),
  });
  const totalFee = fields.l1Fee && isPriced ? calcTotalFee(fields.gas, price, fields.l1Fee) : undefined;

  const blockingTx = useSelector(() =>
    isSigned || !wallet ? undefined : findBlockingTx(wallet, network, fields),
  );
  const readNonceAgain = useRef(() => {
    setFields((current) => ({ ...current, nonce: undefined }));
    setNonceRound((round) => round + 1);
  }).current;
  const lastBlock = useRef({ nonce: fields.nonce, isBlocked: false });
  useEffect(() => {
    const { nonce, isBlocked } = lastBlock.current;
    lastBlock.current = { nonce: fields.nonce, isBlocked: Boolean(blockingTx) };
    // The transaction in the way is in a block by now, and its nonce is taken.
    if (isNonceOpen && isBlocked && !blockingTx && nonce === fields.nonce) readNonceAgain();
  }, [blockingTx, fields.nonce, isNonceOpen, readNonceAgain]);

  const isComplete = isCosmos(chainType)
    ? hasSequence
    : !isOnEthereum || (isPriced && (!hasL1Fee || totalFee));

  const isFeeAbsurd = useFeeCheck(
    { network, sender, signParams, fields },
    isOnEthereum && Boolean(isComplete),
  );

  return {
    fields,
    /** Whether the fee of these fields is far beyond what the network asks. */
    isFeeAbsurd: async (confirmed: TransactionFields) => isOnEthereum && isFeeAbsurd(confirmed),
    /** On networks that also charge for publishing the transaction. */
    totalFee,
    feeGears,
    blockingTx,
    /** Why the transaction can't be signed. */
    problem,
    isComplete: Boolean(isComplete),
    change,

    changeFee({ gearIndex = -1, customized = false, ...choice }: FeeChoice) {
      if (isEIP1559) {
        change({
          gas: toWhole(choice.gas ?? fields.originGas),
          maxFeePerGas: toWhole(choice.maxFeePerGas),
          maxPriorityFeePerGas: toWhole(choice.maxPriorityFeePerGas) ?? '0',
          gearIndex,
        });
      } else {
        const [gas, gasPrice] = [choice.currentGas, choice.currentGasPrice].map(toWhole);
        change({ gas, gasPrice, customized, gearIndex });
      }
    },

    /** Queues the transaction behind those that wait. */
    increaseNonce() {
      const { nonce, symbol } = fields;
      if (is.nil(nonce)) return;
      change({ nonce: getNextContinuedNonce({ chainId, walletAddress: sender, chainType, nonce }) });
      analytics.track('transfer_send$increasenonce', { chainType, symbol });
    },

    /** Nothing that was read for one sender may be signed for another. */
    startAnew(address: string) {
      change({
        nonce: getOwnNonce(address),
        ...(!isPositive(signParams.gas) && { gas: undefined, originGas: undefined }),
      });
    },

    /** The network has refused the nonce; one that the request names itself stays. */
    renewNonce() {
      if (isNonceOpen) readNonceAgain();
    },
  };
}
