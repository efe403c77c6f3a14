import { doNothing } from '@/base/errorReporter';
import {
  isHeldByNode,
  matchBroadcast,
  reportTransactionErrorToSentry,
  type SendErrorMatcher,
} from '@/chains/failures/sendErrors';
import { t, tt } from '@/i18n/translate';
import { TxStatus } from '@/store/transactions/statuses';
import type { Tx } from '@/store/transactions/txRecord';
import { isServedChain } from '@/store/wallets/walletNetwork';
import type { ResendingSender } from './ResendingSender';
import type { SendFailure, SendParams, SignedResult, TxSender } from './sendParams';
import { dropRow, keepRow, markAsTaken, markAsUnsubmitted } from './sentRows';

/** In hexadecimal, or in the text form of Tezos. */
const HASH = /^\w{51,66}$/;

interface Attempt<Sender> {
  sender: Sender;
  signedResult: SignedResult;
  payParams: SendParams;
  /** Of the transaction, as it is known before the node answers. */
  hash: string;
  /** Resolves with the hash that the node gives. */
  run: () => Promise<string>;
  match: SendErrorMatcher;
}

/**
 * Sends a transaction whose row is stored first. Rejects when the transaction has not been taken; where that is
 * unknown, the row stays only if `keepsDoubtful`.
 */
export async function broadcast(
  { sender, signedResult, payParams, hash, run, match }: Attempt<TxSender>,
  keepsDoubtful = false,
): Promise<string> {
  const row = await sender.insertToModel(hash);
  // A row of an earlier attempt stands for a transaction that may have been taken then.
  const drop = async () => row && !row.isOld && dropRow(row.id);
  let sentHash = hash;
  try {
    sentHash = await run();
    if (!HASH.test(sentHash)) throw new TypeError('invalid_response');
  } catch (error) {
    if (!isHeldByNode(error)) {
      const matched = matchBroadcast(error, match);
      reportTransactionErrorToSentry(error, signedResult, payParams);
      if (!matched.isUnknown || !keepsDoubtful) await drop();
      throw { scope: 'server', ...matched, hash } satisfies SendFailure;
    }
  }
  if (sentHash !== hash) {
    await sender.insertToModel(sentHash);
    await drop();
  } else if (row) markAsTaken(row.id);
  return sentHash;
}

/**
 * The same for chains whose trackers send again what no node has taken. `isTaken` answers false when nobody
 * knows, and rejects when the node has refused the transaction. Resolves with the id of the row.
 */
export async function broadcastTracked(row: Tx, isTaken: () => Promise<boolean>): Promise<string> {
  const { id, isOld } = await keepRow(row, TxStatus.UNSUBMIT);
  try {
    if (await isTaken()) markAsTaken(id);
    else if (!isOld) markAsUnsubmitted(id);
    // The same payment over the same nonce is the same transaction: nothing is paid twice.
    if (isOld) throw { scope: 'server', message: 'transaction_was_already_imported' } satisfies SendFailure;
    return id;
  } catch (failure) {
    if (!isOld) await dropRow(id);
    throw failure;
  }
}

/** A transaction that may have reached the network counts as sent and is sent again in the background. */
export async function sendWithRetries(attempt: Attempt<ResendingSender>): Promise<string> {
  const { sender, signedResult, payParams, hash } = attempt;
  const sentHash = await broadcast(attempt, true).catch((failure: SendFailure) => {
    if (!failure.isUnknown) throw failure;
    void sender.reSend(signedResult, payParams);
    return hash;
  });
  void sender.log(sentHash, payParams);
  return sentHash;
}

/** The row of a transaction that may have reached the network stays, and the user is told to look later. */
export const broadcastOrWarn = (attempt: Attempt<TxSender>): Promise<string> =>
  broadcast(attempt, true).catch((failure: SendFailure) => {
    if (!failure.isUnknown) throw failure;
    const advice = t('network_is_unstable_please_refresh_transaction_list_later');
    throw { ...failure, message: `${tt(failure.message)} ${advice}` };
  });

/** The same, and the transaction is sent again. */
export async function sendOrWarn(attempt: Attempt<ResendingSender>): Promise<string> {
  const { sender, signedResult, payParams, hash } = attempt;
  try {
    const sentHash = await broadcastOrWarn(attempt);
    void sender.log(sentHash, payParams);
    return sentHash;
  } catch (failure) {
    void sender.log(hash, payParams);
    if ((failure as SendFailure).isUnknown) void sender.reSend(signedResult, payParams);
    throw failure;
  }
}

/** Sends again, unless the lookup finds the transaction or all attempts are used up. */
export async function resend(
  sender: ResendingSender,
  signedResult: SignedResult,
  payParams: SendParams,
  isFound: () => Promise<boolean> = async () => false,
): Promise<void> {
  const { chainType, chainId, from } = payParams;
  // The user may have changed the network while the last attempt waited for its answer.
  const isOver =
    sender.currentResendCount > sender.maxResendCount || !isServedChain(chainType, chainId, from);
  if (isOver) return;
  sender.currentResendCount += 1;
  if (await isFound().catch(() => false)) return;
  await sender.send(signedResult, payParams).catch(doNothing);
}
