import { eventBus } from '@/base/eventBus';
import type { NetworkRecord } from '@/store/models/types';
import { newSessionSelector } from '@/store/selectors';
import type { RootState } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import {
  deleteSpeedupRelatedTx,
  isAheadSpeedupTx,
  isInValidNonce,
  isOwnSend,
  isTxRetryAble,
  makeSameNonceTxAsReplaced,
  shouldSkipRetryThisTime,
} from '@/store/transactions/nonce';
import { TX_AS_REPLACED_BLOCK_NUM, type TxStatusValue, txStatus } from '@/store/transactions/statuses';
import { updateTx } from '@/store/transactions/transactions';
import type { Tx } from '@/store/transactions/txRecord';
import { selectTxById } from '@/store/transactions/txSelectors';
import { isSameChainId } from '@/store/wallets/walletNetwork';

declare module '@/base/eventBus' {
  interface AppEvents {
    'block/update': [update: BlockUpdate];
  }
}

export type StoredTx = Tx & { id: string };

/** The payload of "block/update". */
export interface BlockUpdate {
  latestBlockNumber: number;
  network: NetworkRecord;
}

const followers = new Set<(update: BlockUpdate) => void>();

/** Calls the follower on every new block from now on; false when it is called already. */
export function followBlocks(follower: (update: BlockUpdate) => void): boolean {
  if (followers.has(follower)) return false;
  followers.add(follower);
  eventBus.on('block/update', follower);
  return true;
}

type NetworkKey = Pick<NetworkRecord, 'chainType' | 'chainId'> & Partial<Pick<NetworkRecord, 'caip2'>>;

/** Reads the records of these statuses alone, however many others there are. */
const makeSelector = (...statuses: TxStatusValue[]) =>
  newSessionSelector(
    (_state: RootState, { chainType }: NetworkKey) => chainType,
    (_state: RootState, { chainId }: NetworkKey) => chainId,
    (_state: RootState, { caip2 }: NetworkKey) => caip2,
    (session, chainType, chainId, caip2): StoredTx[] =>
      statuses
        .flatMap((status) => session.Tx.where('status', status).toRefArray() as StoredTx[])
        .filter((tx) =>
          tx.caip2 ? tx.caip2 === caip2 : tx.chainType === chainType && isSameChainId(tx.chainId, chainId),
        ),
  );

export const selectOpenTxs = makeSelector(txStatus.unsubmit, txStatus.pending, txStatus.confirming);
const selectReplacedTxs = makeSelector(txStatus.replaced);

/** Lookups take their time: what has become final meanwhile stays as it is. */
export function updateOpenTx(id: string, fields: Partial<Tx>): void {
  const status = selectTxById(id)?.status;
  if (status !== txStatus.success && status !== txStatus.failed) dispatch(updateTx({ ...fields, id }));
}

/** Stores how a transaction has ended, and with it the fate of those that wanted its nonce. */
export function finishTx(
  tx: StoredTx,
  outcome: { status: TxStatusValue; blockNumber: number; gasUsed?: number; fee?: Tx['fee'] },
): void {
  dispatch(updateTx({ ...outcome, hasReceipt: true, rawTx: null, rawSignParams: null, id: tx.id }));
  deleteSpeedupRelatedTx(tx);
  if (isOwnSend(tx)) makeSameNonceTxAsReplaced(tx);
}

/** A block holds the transaction, though not yet for good. */
export const markAsConfirming = (id: string, blockNumber: number): void =>
  updateOpenTx(id, { status: txStatus.confirming, blockNumber, noReceiptCount: 0 });

/** No block holds the transaction though its nonce is taken: after some more blocks it counts as replaced. */
export function countMissingReceipt({ id }: StoredTx): void {
  const { noReceiptCount = 0 } = selectTxById(id) ?? {};
  const isReplaced = noReceiptCount > TX_AS_REPLACED_BLOCK_NUM;
  updateOpenTx(id, {
    noReceiptCount: noReceiptCount + 1,
    ...(isReplaced && { status: txStatus.replaced }),
  });
}

const MAX_RECHECKS = 3;

/** Looks again for the receipts of replaced transactions, a few times each. */
export function recheckReplacedTxs(network: NetworkKey, update: (tx: StoredTx) => unknown): void {
  for (const tx of selectReplacedTxs(network)) {
    const { id, nonce, replacedRecheckTimes = 0 } = tx;
    if (isInValidNonce(nonce) || replacedRecheckTimes >= MAX_RECHECKS) continue;
    dispatch(updateTx({ id, replacedRecheckTimes: replacedRecheckTimes + 1 }));
    void update(tx);
  }
}

/** A payment that the user has sped up or cancelled must not come back in place of its replacement. */
export const selectRetryableTxs = (network: NetworkKey, latestBlock: number): StoredTx[] =>
  selectOpenTxs(network).filter(
    (tx) => isTxRetryAble(tx) && !isAheadSpeedupTx(tx) && !shouldSkipRetryThisTime(tx, latestBlock),
  );
