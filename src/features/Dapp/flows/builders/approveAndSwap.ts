import { toFields, toOptionalText } from '@/features/Dapp/bridge/payload';
import type { SignRequest } from '@/features/Dapp/flows/DAppFlowBase';
import type { SignParams } from '@/wallet/signRequest/signRequest';

/** Only the app's own exchange asks for these. */
export function buildApproveAndSwapRequest(payload: unknown): SignRequest {
  const request = toFields(payload);
  const { from, inputTokenSymbol, outputTokenSymbol, inputTokenAmount, outputTokenAmount } = request;
  const approval = toFields(request.approveTx);
  const approveTx = request.approveTx
    ? { ...approval, chainType: 'ETHEREUM', gas: approval.gas ?? approval.gasLimit }
    : null;
  const orderTx = { ...toFields(request.orderTx), chainType: 'ETHEREUM', address: from };
  const approveTokenSymbol = request.approveTokenSymbol ?? '';
  return {
    signParams: { approveTx, orderTx } as unknown as SignParams,
    previewParams: {
      from: toOptionalText(from),
      approveTokenSymbol,
      inputTokenSymbol,
      outputTokenSymbol,
      inputTokenAmount,
      outputTokenAmount,
    },
    options: { previewType: 'PreviewApproveAndSwap', throwError: true },
  };
}
