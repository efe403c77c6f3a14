/*
 * Moves stored Filecoin messages towards a final status, one step per new block. followBlock takes
 * the block event, records the height and starts receipt lookups for the open and the replaced
 * messages; broadcasting again is put off to a later turn of the event loop, without waiting for
 * those lookups. Progress is kept in the store, so a lookup that gets no answer changes nothing
 * and a later block can try again.
 */
import type { ChainId } from '@/base/caip2';
import { type ChainType, isFilecoin } from '@/base/chainTypes';
import { doNothing } from '@/base/errorReporter';
import { chainClients } from '@/chains/chainClients';
import { matchCommonSendMsg, matchFilecoinSendMsg } from '@/chains/failures/sendErrors';
import type { FilecoinReceipt } from '@/chains/filecoin/client';
import type { FilecoinMessage, FilecoinTxOutput } from '@/native/keyStore/chains/types';
import { dispatch } from '@/store/storeAccessor';
import {
  isErrorMatchImported,
  isErrorMatchReplaced,
  isNonceTaken,
  isOwnSend,
  updateRetryCount,
} from '@/store/transactions/nonce';
import { type TxStatusValue, txStatus } from '@/store/transactions/statuses';
import type { Tx } from '@/store/transactions/txRecord';
import { selectTxsByChain } from '@/store/transactions/txSelectors';
import { isSameChainId } from '@/store/wallets/walletNetwork';
import { updateChain } from '@/wallet/trackers/chainRecords';
import {
  type BlockUpdate,
  countMissingReceipt,
  finishTx,
  followBlocks,
  markAsConfirming,
  recheckReplacedTxs,
  type StoredTx,
  selectOpenTxs,
  selectRetryableTxs,
  updateOpenTx,
} from '@/wallet/trackers/followedTxs';

const CONFIRMATIONS = 20;

export const normalizeTxReceiptStatus = (exitCode: number): TxStatusValue =>
  exitCode === 0 ? txStatus.success : txStatus.failed;

/** Another send of the account has the same nonce. */
export const isExistSameNonceTx = (tx: Tx): boolean =>
  selectTxsByChain('FILECOIN').some(
    (other) =>
      other.nonce === tx.nonce &&
      other.txHash !== tx.txHash &&
      other.address === tx.address &&
      isOwnSend(other) &&
      isSameChainId(other.chainId, tx.chainId),
  );

export async function checkIfNonceTakenAsync({ nonce, address = '' }: Tx): Promise<boolean> {
  try {
    return isNonceTaken(nonce, await chainClients.FILECOIN.getNonce(address));
  } catch {
    // A failed lookup counts as not taken, so that an unreachable node can't push a message
    // towards replaced.
    return false;
  }
}

/** Nothing when no node has answered. Nodes answer with an error for a message that they don't know. */
const getReceipt = (hash: string): Promise<Partial<FilecoinReceipt> | undefined> =>
  chainClients.FILECOIN.getTransactionReceipt(hash).catch((error) =>
    matchCommonSendMsg(error) ? undefined : {},
  );

/** One step of one message towards its final status. */
export async function updateConfirmationsAsync(tx: StoredTx, latest: number): Promise<void> {
  const answer = await getReceipt(tx.txHash);
  if (!answer) return;
  const { Receipt: receipt, Height: blockNumber = 0 } = answer;
  if (!receipt) {
    // An incoming message used a nonce of its sender, which says nothing about this account's.
    const isFollowed = tx.status !== txStatus.replaced && isOwnSend(tx);
    if (isFollowed && (await checkIfNonceTakenAsync(tx))) countMissingReceipt(tx);
    return;
  }
  // Without a height, the depth would come out as the whole length of the chain and the message
  // would be taken for final.
  if (blockNumber <= 0) return;
  // When the latest block known here is still below the message's height, neither branch runs and
  // the status waits.
  if (latest - blockNumber >= CONFIRMATIONS) {
    finishTx(tx, { status: normalizeTxReceiptStatus(receipt.ExitCode), blockNumber });
  } else if (latest >= blockNumber) {
    markAsConfirming(tx.id, blockNumber);
  }
}

export function updateConfirmations(latest: number, chainType: ChainType, chainId: ChainId): void {
  for (const tx of selectOpenTxs({ chainType, chainId })) void updateConfirmationsAsync(tx, latest);
}

/**
 * A replaced message can still turn out to be the one on chain: updateOpenTx protects just success
 * and failed, so a receipt found here can bring it back to confirming.
 */
export const checkDroppedTxsReceipt = (latest: number, chainType: ChainType, chainId: ChainId): void =>
  recheckReplacedTxs({ chainType, chainId }, (tx) => updateConfirmationsAsync(tx, latest));

const isUnknownToNode = async (hash: string): Promise<boolean> => {
  const answer = await getReceipt(hash);
  // No answer isn't the same as unknown: on a timeout this is false, and sendRawTxAsync then
  // leaves the status alone instead of marking the message replaced.
  return answer !== undefined && !answer.CID;
};

/** As that of the EVM networks. A message whose nonce another one has taken is settled, too. */
export async function sendRawTxAsync(tx: StoredTx, latest?: number): Promise<boolean> {
  const message = tx.rawSignParams?.input as FilecoinMessage;
  try {
    const signature = tx.rawTx as FilecoinTxOutput['signature'];
    const hash = await chainClients.FILECOIN.sendRawTransaction(message, signature);
    if (hash) updateOpenTx(tx.id, { status: txStatus.pending });
    else updateRetryCount(tx, latest);
    return Boolean(hash);
  } catch (error) {
    const matched = matchFilecoinSendMsg(error);
    const isReplaced = isErrorMatchReplaced(matched);
    // Other refusals, such as too little money, go to the caller with the status untouched.
    if (!isReplaced && !isErrorMatchImported(matched)) throw matched;
    // The message itself can have taken the nonce, when only the answer to its first broadcast was lost.
    if (isReplaced && !(await isUnknownToNode(tx.txHash))) return true;
    // An error that matches as imported can mean this message or a rival; another stored send with
    // the same nonce decides for the rival.
    const status = isReplaced || isExistSameNonceTx(tx) ? txStatus.replaced : txStatus.pending;
    updateOpenTx(tx.id, { status });
    return true;
  }
}

export function retryUnsubmitTxs(latest: number, chainType: ChainType, chainId: ChainId): void {
  for (const tx of selectRetryableTxs({ chainType, chainId }, latest)) {
    // A refused message stays open, so selectRetryableTxs can pick it again at a later block.
    sendRawTxAsync(tx, latest).catch(doNothing);
  }
}

function followBlock({ latestBlockNumber: latest, network }: BlockUpdate): void {
  const { chainType, chainId, caip2 } = network;
  if (!isFilecoin(chainType)) return;
  dispatch(updateChain({ id: chainType, block: { [caip2]: { latest } } }));
  updateConfirmations(latest, chainType, chainId);
  checkDroppedTxsReceipt(latest, chainType, chainId);
  setTimeout(() => retryUnsubmitTxs(latest, chainType, chainId), 0);
}

/** Follows the open Filecoin messages until they are final. */
export const FilecoinTxStateManager = {
  // Followers are told apart by identity: passing this same function makes a second start return
  // false instead of handling each block twice.
  start: () => followBlocks(followBlock),
  updateConfirmations,
  updateConfirmationsAsync,
  checkDroppedTxsReceipt,
  retryUnsubmitTxs,
  sendRawTxAsync,
  isExistSameNonceTx,
  checkIfNonceTakenAsync,
  normalizeTxReceiptStatus,
};
