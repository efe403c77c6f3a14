import { formatNumHelper } from '@/base/format/numbers';
import { toBN } from '@/base/math';
import type { OrderRecord } from './types';

const FEE_DIVIDEND = 10_000;

const MAX_PLACES = 12;

/** Completes the record itself with the fee and the received amount, where the exchange has left them out. */
export function compatibleQuandrelOrderField<Order extends OrderRecord | null | undefined>(
  order: Order,
): Order {
  if (!order) return order;
  const { toToken, toTokenAmountUnit, feeFactor } = order;
  const fee = toBN(toTokenAmountUnit).times(toBN(feeFactor)).div(FEE_DIVIDEND);
  const toText = formatNumHelper(Math.min(MAX_PLACES, toToken?.decimal ?? MAX_PLACES));
  order.feeTokenSymbol ??= toToken?.symbol;
  order.actualTokenSymbol ??= toToken?.symbol;
  if (fee.isFinite()) {
    order.feeTokenAmountUnit ??= toText(fee);
    order.actualTokenUnit ??= toText(toBN(toTokenAmountUnit).minus(fee));
  }
  return order;
}
