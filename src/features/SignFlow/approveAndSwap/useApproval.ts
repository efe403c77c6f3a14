/*
 * Fills in what an approval lacks before it can be signed and seals the result. Separate loaders
 * fetch a nonce, a gas price and a gas limit into state; the values that the page gave take
 * precedence over price and gas. Once all are there, the approval is serialised and sealed, so
 * that the sheet and the signer work from the same fields. An order alone needs none of this and
 * counts as complete at once, with nothing sealed here.
 */
import { useMemo, useState } from 'react';
import { useSelector } from 'react-redux';
import { is } from '@/base/is';
import { createNetworkNode } from '@/chains/ethereum/networkNode';
import { toFailureText } from '@/chains/failures/failureText';
import { addReserve } from '@/chains/fees/nodeFees';
import { useLoader } from '@/features/Common/useLoader';
import { useFeeCheck } from '@/features/SignFlow/flows/feeCheck';
import { findBlockingTx } from '@/features/SignFlow/flows/pendingTransactions';
import type { SignFlowHandle } from '@/features/SignFlow/flowTypes';
import { isPositive, readNonce, takeNonce, toWhole } from '@/features/Transfer/transactionData';
import { analytics } from '@/services/analytics/analytics';
import type { NetworkRecord } from '@/store/models/types';
import { getNextContinuedNonce } from '@/store/transactions/nonce';
import { showAlert } from '@/ui/dialog/showAlert';
import { seal } from '@/wallet/signer/seal';
import { getEthereumParams } from '@/wallet/signer/signParameters';
import type { ApproveAndSwap } from '@/wallet/signRequest/approveAndSwap';
import type { EthereumCall, TransactionParams } from '@/wallet/signRequest/signParams';

const DEFAULT_GAS = '1000000';
const GAS_MARGIN = 10_000;

/**
 * Zero counts as given, since it is the nonce of an account's first transaction.
 */
const isGiven = (value: unknown) => !is.nil(value) && value !== '';

/**
 * The margin is added to the node's number before it becomes text: 50_000 turns into '60000'.
 */
async function estimateGas(network: NetworkRecord, from: string, { to, data, value }: EthereumCall) {
  const call = { from, to, data: data ?? '0x', value: String(value || '0x0') };
  return String((await createNetworkNode(network).getEstimateGas(call)) + GAS_MARGIN);
}

/** Whatever else the page says of the approval doesn't count. */
const pickSigned = ({ chainType, to, value, data }: TransactionParams<'ETHEREUM'>) => ({
  chainType,
  to,
  value,
  data,
});

/** What the approval lacks: its nonce, its gas and its price, all of the sheet's one network. */
export function useApproval(flow: SignFlowHandle, { approveTx, orderTx }: ApproveAndSwap) {
  const { request, network, wallet } = flow;
  const { previewParams } = request;
  const from = wallet?.address ?? previewParams.from ?? '';
  const [suggestNonce, setSuggestNonce] = useState<string>();
  const [suggestGasPrice, setSuggestGasPrice] = useState<string>();
  const [gas, setGas] = useState(() => toWhole(approveTx?.gas));
  /** The user has been told of a payment in the way: the approval goes behind that, whatever nonce it came with. */
  const [isQueued, setIsQueued] = useState(false);

  // Once the sheet is closing, a late failure is dropped rather than shown over whatever comes
  // next.
  const tell = (error: Error) => {
    if (!flow.isClosing()) showAlert(null, toFailureText(error));
  };
  // The nonce is loaded even if the approval brings its own, because the search for a blocking
  // payment and isComplete both rely on it.
  useLoader(from, {
    load: () => readNonce(network, from, approveTx ?? orderTx),
    apply: (answer) => void takeNonce(answer, setSuggestNonce, flow.close),
    fail: tell,
  });
  const hasPrice = isPositive(approveTx?.gasPrice);
  // The reserve goes only on the node's price; a positive price from the page is taken as it is.
  useLoader(approveTx && !hasPrice ? 'price' : null, {
    load: () => createNetworkNode(network).getGasPrice(),
    apply: (price) => setSuggestGasPrice(addReserve(price).toFixed()),
    fail: tell,
  });
  useLoader(approveTx && !gas ? 'gas' : null, {
    load: () => estimateGas(network, from, approveTx ?? {}),
    apply: setGas,
    // A failed estimate is not reported: the user can still sign with the default limit.
    fail: () => setGas(DEFAULT_GAS),
  });

  const blockingTx = useSelector(() =>
    wallet && !previewParams.isSpeeding
      ? findBlockingTx(wallet, network, { nonce: suggestNonce })
      : undefined,
  );

  const gasPrice = hasPrice ? toWhole(approveTx?.gasPrice) : suggestGasPrice;
  // Queueing overrides the page's nonce. With 7 given and 7 pending, the approval would otherwise
  // keep 7 after increaseNonce has moved on to 8.
  const nonce = isGiven(approveTx?.nonce) && !isQueued ? approveTx?.nonce : suggestNonce;
  // suggestNonce is text, so '0' passes this check where the number 0 would not.
  const isComplete = !approveTx || Boolean(suggestNonce && gas && gasPrice);

  const approval = approveTx && {
    ...pickSigned(approveTx),
    chainId: network.chainId,
    nonce,
    gas,
    gasPrice,
  };
  // The approval is a new object on every render. As text it compares by value, so the memo below
  // seals again only when a field or the wallet changes.
  const fields = approval && wallet && isComplete ? JSON.stringify(approval) : undefined;
  /** Exactly what the sheet shows. */
  const sealed = useMemo(
    () => (fields && wallet ? seal(getEthereumParams(JSON.parse(fields), wallet)) : undefined),
    [fields, wallet],
  );
  // Hooks must run on every render, so an order alone is passed too, with the check switched off
  // by the second argument.
  const isFeeAbsurd = useFeeCheck(
    { network, sender: from, signParams: approval ?? orderTx, fields: approval ?? {} },
    Boolean(approval) && isComplete,
  );

  return {
    suggestNonce,
    blockingTx,
    /** The approval as it will be signed; nothing for an order alone. */
    approval,
    sealed,
    isComplete,
    /** Whether the approval's fee is far beyond what the network asks. */
    isFeeAbsurd: async () => Boolean(approval) && isFeeAbsurd(approval ?? {}),

    increaseNonce() {
      // Until the nonce has loaded there is nothing to count on from, and the press has no effect.
      if (suggestNonce === undefined) return;
      const { chainId, chainType } = network;
      const next = getNextContinuedNonce({ chainId, chainType, walletAddress: from, nonce: suggestNonce });
      setSuggestNonce(String(next));
      setIsQueued(true);
      const symbol = approveTx ? previewParams.approveTokenSymbol : undefined;
      analytics.track('transfer_send$increasenonce', {
        chainType: network.chainType,
        ...(symbol ? { symbol } : {}),
      });
    },
  };
}
