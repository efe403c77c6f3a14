import { toFields, toNumeric, toOptionalText } from '@/features/Dapp/bridge/payload';
import type { SignRequest } from '@/features/Dapp/flows/DAppFlowBase';
import type { ApproveAndSwap } from '@/wallet/signRequest/approveAndSwap';
import type { TransactionParams } from '@/wallet/signRequest/signParams';

function readApproval(value: unknown): TransactionParams<'ETHEREUM'> {
  const { to, data, value: coins, nonce, gas, gasLimit, gasPrice, chainId } = toFields(value);
  return {
    chainType: 'ETHEREUM',
    to: toOptionalText(to),
    data: toOptionalText(data),
    value: toNumeric(coins),
    nonce: toNumeric(nonce),
    gas: toNumeric(gas ?? gasLimit),
    gasPrice: toNumeric(gasPrice),
    chainId: toNumeric(chainId),
  };
}

/** Only the app's own exchange asks for these. */
export function buildApproveAndSwapRequest(payload: unknown): SignRequest<ApproveAndSwap> {
  const request = toFields(payload);
  const { inputTokenSymbol, outputTokenSymbol, inputTokenAmount, outputTokenAmount } = request;
  const from = toOptionalText(request.from);
  const { chainId, data } = toFields(request.orderTx);
  const approveTokenSymbol = request.approveTokenSymbol ?? '';
  return {
    signParams: {
      approveTx: request.approveTx ? readApproval(request.approveTx) : null,
      orderTx: {
        chainType: 'ETHEREUM',
        chainId: toNumeric(chainId),
        address: from,
        data: toOptionalText(data),
      },
    },
    previewParams: {
      from,
      approveTokenSymbol,
      inputTokenSymbol,
      outputTokenSymbol,
      inputTokenAmount,
      outputTokenAmount,
    },
    options: { previewType: 'PreviewApproveAndSwap', throwError: true },
  };
}
