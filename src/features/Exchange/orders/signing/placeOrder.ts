import { doNothing } from '@/base/errorReporter';
import { eventBus } from '@/base/eventBus';
import { createAllowancePending } from '@/features/Exchange/allowance/allowancePendings';
import { isInProgress, isSuccess } from '@/features/Exchange/orders/confirm/orderStatuses';
import { QUANDREL_PROTOCOL } from '@/features/Exchange/rules/orderMath';
import { type SendOrderMode, SendOrderModes } from '@/features/Exchange/rules/sendOrderModes';
import { quandrelApi } from '@/services/exchange/quandrelApi';
import type { Amount, SignedOrderRequest } from '@/services/exchange/types';
import { dispatch } from '@/store/storeAccessor';
import { EthereumTx } from '@/wallet/senders/ethereum';
import type { SendError } from '@/wallet/senders/SendDispatcher';
import type { SendParams } from '@/wallet/senders/sendParams';
import { transferSend } from '@/wallet/transfer/transferSend';
import { keepOrder } from './heldOrders';
import type { SignedOrder, SignedTransaction } from './types';

export interface OrderToPlace extends SignedOrder {
  /** As quoted. */
  rate: Amount;
  sendOrderMode: SendOrderMode;
}

function toSendParams({ amount, signParams, previewParams }: SignedTransaction): SendParams {
  const { from, contractAddress, decimal, selectedAssetToken } = previewParams;
  const { symbol } = selectedAssetToken;
  return {
    ...signParams,
    mode: 'quandrel',
    referrer: 'quandrel',
    amount,
    from,
    contractAddress,
    symbol,
    unit: symbol,
    decimal: decimal ?? selectedAssetToken.decimal,
    rawSignParams: { ...signParams },
  };
}

/** Whether the relayer, or an earlier attempt, has sent the transaction before. */
const isSentAlready = ({ key, message }: SendError): boolean =>
  key === 'transaction_was_already_imported' ||
  [key, message].some((text) => text?.includes('transaction with the same hash'));

async function broadcast(signed: SignedTransaction): Promise<void> {
  const { hash, sign } = signed.signResult;
  const params = toSendParams(signed);
  try {
    await transferSend(signed.signResult, params);
  } catch (error) {
    if (!isSentAlready(error as SendError)) throw error;
    await new EthereumTx({ ...params, rawTx: sign }).insertToModel(hash);
  }
}

/** Never rejects: what the node refuses leaves no record. */
export const broadcastAndInsertLocalPendingTx = (signed: SignedTransaction): Promise<void> =>
  broadcast(signed).catch(doNothing);

function recordAllowance({ previewParams, signResult }: SignedTransaction): void {
  const { from: walletAddress, contractAddress } = previewParams;
  const change = { walletAddress, contractAddress, protocol: QUANDREL_PROTOCOL };
  dispatch(createAllowancePending({ ...change, tx: signResult.hash, operateType: 'open' }));
  eventBus.emit('Allowance/change', { ...change, pendingTx: signResult.hash, enough: false });
}

type Answer = Awaited<ReturnType<typeof quandrelApi.placeOrder>>;

/** An order may have been taken although its answer got lost; the user would trade a second time. */
async function askIfTaken(executeTxHash: string): Promise<boolean> {
  const { status = '', order } = await quandrelApi.getOrderState(executeTxHash);
  return order !== undefined && (isInProgress(status) || isSuccess(status));
}

async function post(send: () => Promise<Answer>, signed: SignedOrderRequest): Promise<Answer> {
  await keepOrder(signed);
  const { executeTxHash } = signed.order;
  const answer = await send().catch(async (error): Promise<Answer> => {
    if (await askIfTaken(executeTxHash).catch(() => false)) return { success: true, message: undefined };
    throw error;
  });
  if (answer.success === false) throw new Error(answer.message || 'unknown_error');
  return answer;
}

/** Hands a signed order to the exchange, and sends what the wallet itself has to send. */
export async function placeOrderOrApproveSwapAsync(input: OrderToPlace): Promise<void> {
  const {
    sendOrderMode,
    signApproveTxResult: approval,
    signFillOrderWithEthResult: fill,
    approvalTx,
    ...body
  } = input;
  const isRelayed = sendOrderMode === SendOrderModes.SendOrderByRelayer;
  const headers = { 'X-SEND-BY-RELAYER': String(isRelayed) };

  if (isRelayed && approvalTx && approval) {
    await post(() => quandrelApi.approveAndSwap({ ...body, approvalTx }, headers), body);
    recordAllowance(approval);
    void broadcastAndInsertLocalPendingTx(approval);
    return;
  }

  if (!isRelayed && approval) {
    // Without its approval the trade would hang behind a gap of nonces, or fail and burn its gas.
    await broadcast(approval).catch(({ key, message }: SendError) => {
      throw new Error(key || message);
    });
  }
  const { success } = await post(() => quandrelApi.placeOrder(body, headers), body);
  if (success && !isRelayed && fill) await broadcastAndInsertLocalPendingTx(fill);
}
