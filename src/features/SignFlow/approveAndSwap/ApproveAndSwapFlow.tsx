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
  const chainId = order.approveTx?.chainId || getChainId(order);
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

  const { facts, error } = useFacts(sealed);

  const signing = useSigning(flow, {
    getTask: async () => {
      const { data } = order.orderTx;
      if (!wallet) return undefined;
      if (await isFeeAbsurd()) throw new Error('excessive_feeData');
      const { chainType, address, fileId } = wallet;
      if (approval && !(sealed && facts)) return undefined;
      const approveTx = sealed ?? null;
      const message = { chainType: 'ETHEREUM', address, fileId, data: data ?? '' } as const;
      const signed = {
        chainType,
        data,
        approveTx: approveTx?.request ?? null,
        orderTx: { chainType, fileId, data },
      };
      return {
        signParams: signed,
        ...signApproveAndSwap({ approveTx, orderTx: sealMessage(message) }),
      };
    },
  });

  const renderPreview = () => {
    if (error) return <RefusedRequest handleCancel={close} onRefuse={request.options._rejectFn} />;
    if (!isComplete || (sealed && !facts)) return <PreviewLoading handleCancel={close} />;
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
          if (isWatching) showAlert(null, t('quandrel_not_support_watching_wallet'));
          else confirmProps.handleConfirm();
        }}
      />
    );
  };

  return <SignFlowBase flow={flow} steps={{ preview: renderPreview, password: signing.renderPassword }} />;
}
