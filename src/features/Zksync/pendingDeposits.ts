import { isUpperCaseEqual } from '@/base/addresses/addresses';
import type { ZksyncPendingTx } from '@/store/localData/featureRecords';
import type { WalletRecord } from '@/store/models/types';
import { TxStatus } from '@/store/transactions/statuses';
import { selectTxById, selectTxsByWalletId } from '@/store/transactions/txSelectors';
import { isSameHash } from './historyItems';
import { addZksyncPendingTx, removeZksyncPendingTx } from './zksyncState';

const { FAILED, REPLACED } = TxStatus;

/**
 * Keeps a deposit only while its transaction on Ethereum may still bring it, under the hash of the latest
 * speed-up.
 */
export function followDeposit(pending: ZksyncPendingTx, wallet: WalletRecord): void {
  if (pending.type !== 'Deposit') return;
  // Of a transaction that was sped up, the record goes as soon as another one has taken its place for good.
  const tx = selectTxsByWalletId(wallet.id).find(({ txHash }) => isSameHash(txHash, pending.hash));
  const next = tx?.speedTo ? selectTxById(tx.speedTo) : undefined;
  if (tx && !next && tx.status !== FAILED && tx.status !== REPLACED) return;
  removeZksyncPendingTx(pending.id);
  const isCancelled = isUpperCaseEqual(next?.counterparty, wallet.address);
  if (!next || isCancelled) return;
  addZksyncPendingTx({ ...pending, hash: next.txHash, id: `${pending.chainId}-${next.txHash}` });
}
