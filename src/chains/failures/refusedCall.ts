import { is } from '@/base/is';
import { matchCommonSendMsg, textOf } from './sendErrors';

/** What a node answers once it has run the call, and the call has failed. */
const REFUSALS = /revert|VM execution error|invalid opcode|gas required exceeds allowance/i;

const REVERTED = 3;

const toText = (data: unknown): string => {
  if (is.string(data)) return data;
  return is.objectLike(data) ? (JSON.stringify(data) ?? '') : '';
};

/**
 * Whether a node has refused an estimate because the chain would refuse the transaction, and take its fee. Without an
 * answer, or where the node keeps to limits of its own, nothing is known of that.
 */
export function isRefusedByChain(failure: unknown): boolean {
  const { code, data } = (failure ?? {}) as { code?: unknown; data?: unknown };
  if (Number(code) === REVERTED) return true;
  if (matchCommonSendMsg(failure)) return false;
  return REFUSALS.test(textOf(failure)) || REFUSALS.test(textOf(toText(data)));
}
