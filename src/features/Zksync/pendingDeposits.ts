import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { genEthereumCaip2FromChainId } from '@/base/caip2';
import { chainTypes } from '@/base/chainTypes';
import type { ZksyncPendingTx } from '@/store/localData/featureRecords';
import { TxStatus } from '@/store/transactions/statuses';
import { selectTxById, selectTxsByAddress } from '@/store/transactions/txSelectors';
import { isSameHash } from './historyItems';
import { addZksyncPendingTx, removeZksyncPendingTx } from './zksyncState';

const { FAILED, REPLACED } = TxStatus;

/**
 * Keeps a deposit only while its transaction on Ethereum may still bring it, under the hash of the latest
 * speed-up.
 */
export function followDeposit(pending: ZksyncPendingTx): void {
  const { type, address, chainId } = pending;
  if (type !== 'Deposit') return;
  const network = { chainType: chainTypes.ETHEREUM, chainId, caip2: genEthereumCaip2FromChainId(chainId) };
  // Of a transaction that was sped up, the record goes as soon as another one has taken its place for good.
  const tx = selectTxsByAddress(address, network).find(({ txHash }) => isSameHash(txHash, pending.hash));
  const next = tx?.speedTo ? selectTxById(tx.speedTo) : undefined;
  if (tx && !next && tx.status !== FAILED && tx.status !== REPLACED) return;
  removeZksyncPendingTx(pending.id);
  const isCancelled = isUpperCaseEqual(next?.counterparty, address);
  if (!next || isCancelled) return;
  addZksyncPendingTx({ ...pending, hash: next.txHash, id: `${chainId}-${next.txHash}` });
}
