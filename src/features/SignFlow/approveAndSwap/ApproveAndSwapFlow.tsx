/*
 * Signs an exchange order and, where needed, the approval that goes with it, in one sheet with a
 * preview and a password step. The order is recast as a message request for useSignFlow, while
 * useApproval prepares the approval transaction. Both are sealed and read into facts, which decide
 * whether the preview is shown or refused. The same sealed objects then go to signApproveAndSwap.
 */
import { useMemo } from 'react';
import { goToSpeedTx } from '@/features/SignFlow/flows/pendingTransactions';
import { useFacts } from '@/features/SignFlow/flows/useFacts';
import type { SignFlowProps, SignFlowRequest } from '@/features/SignFlow/flowTypes';
import { RefusedRequest } from '@/features/SignFlow/previews/RefusedRequest';
import { SignFlowBase, useSignFlow } from '@/features/SignFlow/SignFlowBase';
import { PendingSelector } from '@/features/SignFlow/steps/PendingSelector';
import { PreviewLoading } from '@/features/SignFlow/steps/PreviewLoading';
import { useSigning } from '@/features/SignFlow/steps/useSigning';
import { t } from '@/i18n/translate';
import { showAlert } from '@/ui/dialog/showAlert';
import { sealMessage } from '@/wallet/signer/seal';
import { type ApproveAndSwap, getChainId } from '@/wallet/signRequest/approveAndSwap';
import type { MessageParams } from '@/wallet/signRequest/signParams';
import { signModes } from '@/wallet/signRequest/signRequest';
import { signApproveAndSwap } from './signApproveAndSwap';
import { useApproval } from './useApproval';

/** The sheet knows requests for one signature: as such, this is the message that the order is. */
function toMessageRequest(request: SignFlowRequest<ApproveAndSwap>): SignFlowRequest<MessageParams> {
  const order = request.signParams;
  const { chainType, data } = order.orderTx;
  const address = request.previewParams.from;
  // `||` rather than `??`, so an empty or zero chain id also falls back to the one of the order.
  const chainId = order.approveTx?.chainId || getChainId(order);
  // Options and preview parameters are kept; just the mode and the sign parameters change. In a
  // message mode the sheet takes its sender from `address`.
  return {
    ...request,
    signMode: signModes.onlinePersonalSign,
    signParams: { chainType, chainId, address, message: data ?? '' },
  };
}

/** Signs an order of the exchange, together with the allowance that it needs. */
export function ApproveAndSwapFlow({ request, Preview }: SignFlowProps<ApproveAndSwap>) {
  const order = request.signParams;
  const flow = useSignFlow(toMessageRequest(request), ['preview', 'password']);
  const { wallet, network, isWatching, close } = flow;
  const { approval, sealed, suggestNonce, blockingTx, isComplete, isFeeAbsurd, increaseNonce } = useApproval(
    flow,
    order,
  );

  const { facts: allowed, error } = useFacts(sealed);

  const { data = '' } = order.orderTx;
  const { address, fileId } = wallet ?? {};
  // Sealed anew only when address, file id or data change. The object whose facts are shown is the
  // one that getTask signs.
  const message = useMemo(
    () => (address ? sealMessage({ chainType: 'ETHEREUM', address, fileId, data }) : undefined),
    [address, fileId, data],
  );
  const { facts: told } = useFacts(message);
  // Joins the deeds of both signatures, since the preview looks for the approval's right and the
  // order's message in one list.
  const facts = { deeds: [...(allowed?.deeds ?? []), ...(told?.deeds ?? [])] };

  const signing = useSigning(flow, {
    getTask: async () => {
      if (!wallet || !message) return undefined;
      // Checked when the user confirms, before anything is signed; the throw stops the approval
      // and the order together.
      if (await isFeeAbsurd()) throw new Error('excessive_feeData');
      const { chainType } = wallet;
      // An approval that isn't sealed and read yet gives no task, so the order is never signed
      // without the allowance it needs.
      if (approval && !(sealed && allowed)) return undefined;
      const approveTx = sealed ?? null;
      // Reported with the result. approveTx is the sealed request, or null for an order that needs
      // no approval.
      const signed = {
        chainType,
        data,
        approveTx: approveTx?.request ?? null,
        orderTx: { chainType, fileId, data },
      };
      return {
        signParams: signed,
        ...signApproveAndSwap({ approveTx, orderTx: message }),
      };
    },
  });

  const renderPreview = () => {
    // No order of the exchange is worth money elsewhere.
    const isOrder = !told?.deeds.some((deed) => deed.kind === 'message' && deed.warning);
    // Refusal comes before loading and the nonce question, so a message deed with a warning never
    // reaches a confirm button.
    if (error || !isOrder) {
      return <RefusedRequest handleCancel={close} onRefuse={request.options._rejectFn} />;
    }
    // A sealed approval whose facts are still missing counts as loading.
    if (!isComplete || (sealed && !allowed)) return <PreviewLoading handleCancel={close} />;
    // An earlier transaction stands in the way: the user speeds that one up, takes a higher nonce
    // or leaves.
    if (blockingTx) {
      return (
        <PendingSelector
          nonce={suggestNonce}
          onSpeedTx={() => void goToSpeedTx(blockingTx, network, 'ApproveAndSwap')}
          onIncreaseNonce={increaseNonce}
          handleCancel={close}
        />
      );
    }
    // With enableDK no password step follows, so the button says confirm, otherwise next.
    const confirmProps = signing.getPreviewProps(t(wallet?.enableDK ? 'confirm' : 'next'));
    return (
      <Preview
        {...request.previewParams}
        chainType={order.orderTx.chainType}
        signParams={{ ...request.signParams, approveTx: approval }}
        facts={facts}
        from={wallet?.address}
        walletName={wallet?.name}
        currentNetwork={network}
        {...confirmProps}
        handleConfirm={() => {
          // Given after the spread, this handler replaces the one in confirmProps. A watch wallet
          // stops at the alert, as this flow has no QR steps.
          if (isWatching) showAlert(null, t('quandrel_not_support_watching_wallet'));
          else confirmProps.handleConfirm();
        }}
      />
    );
  };

  return <SignFlowBase flow={flow} steps={{ preview: renderPreview, password: signing.renderPassword }} />;
}
