import { withTimeout } from '@/base/withTimeout';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import type { HistoryTx } from '@/store/transactions/historyTx';
import { isNotConfirmed } from '@/store/transactions/statuses';
import { getSortedTxs } from '@/store/transactions/transactions';
import { selectTxsByAccount } from '@/store/transactions/txSelectors';
import { readMinedTx } from '@/wallet/trackers/evmTracker';
import {
  isCached,
  type ListedTx,
  mergeRecords,
  PAGE_SIZE,
  toListedTx,
  updateNewTxs,
  withoutLabels,
} from './historyRecords';

export interface Account {
  wallet: Pick<WalletRecord, 'address'>;
  network: Pick<NetworkRecord, 'caip2'>;
}

export const sortListed = (txs: ListedTx[]) => getSortedTxs(txs) as ListedTx[];

const selectRecords = ({ wallet, network }: Account) => selectTxsByAccount(wallet, network) as HistoryTx[];

/** The list doesn't wait longer for a node. */
const RECEIPT_LIMIT = 3000;

/**
 * Adds what a node's receipt says to the service's records that decide on a payment that waits: without it such a
 * payment goes on waiting.
 */
export async function addReceipts(account: Account, items: HistoryTx[]): Promise<HistoryTx[]> {
  const { claims } = mergeRecords(selectRecords(account), items);
  const addReceipt = async (told: HistoryTx): Promise<HistoryTx> => {
    const mined = await withTimeout(() => readMinedTx(told), RECEIPT_LIMIT).catch(() => undefined);
    return mined ? { ...told, ...mined, hasReceipt: true } : told;
  };
  return Promise.all(items.map((told) => (claims.includes(told) ? addReceipt(told) : told)));
}

/** So many of its own payments the phone remembers of an account: whom it has paid, nobody tells it later. */
const MAX_REMEMBERED = 200;

/** Stores the first page, and what later ones tell of the app's own payments; answers what the list is to hold. */
export function acceptPage(account: Account, items: HistoryTx[], isFirst: boolean): ListedTx[] {
  if (items.length === 0) return [];
  const local = selectRecords(account);
  const { superseded, records } = mergeRecords(local, items);
  const isStored = (tx: HistoryTx) => isFirst || isNotConfirmed(tx.status) || Boolean(tx.isPaymentRead);
  // A payment whose receipt is known was made, also when the service leaves it out among others of its time.
  const earliest = Math.min(...items.map(({ timestamp }) => Number(timestamp)));
  const isLeftOut = ({ hasReceipt, isPaymentRead, timestamp }: HistoryTx) =>
    isPaymentRead || (hasReceipt && Number(timestamp) > earliest);
  const outdated = isFirst
    ? local.filter((tx) => isCached(tx) && !superseded.includes(tx) && !isLeftOut(tx))
    : [];
  updateNewTxs([...superseded, ...outdated], records.filter(isStored));
  return records.filter((tx) => !isStored(tx)).map(toListedTx);
}

/** Of an account, the newest final records wait on the device for the next visit. */
export function keepNewest(account: Account, later: ListedTx[]): void {
  const cached = selectRecords(account).filter(isCached);
  const sorted = sortListed([...cached.map(toListedTx), ...later]);
  const paid = sorted.slice(PAGE_SIZE).filter(({ isPaymentRead }) => isPaymentRead);
  const kept = [...sorted.slice(0, PAGE_SIZE), ...paid.slice(0, MAX_REMEMBERED)];
  updateNewTxs(cached, kept.map(withoutLabels));
}

/**
 * What the device holds of a list that the service has told as far back as `reached`: own payments from before wait
 * for the page that they stand on.
 */
export function withoutEarlier(txs: ListedTx[], reached: number | undefined): ListedTx[] {
  if (reached === undefined) return sortListed(txs).slice(0, PAGE_SIZE);
  return txs.filter(({ isPaymentRead, timestamp }) => !isPaymentRead || Number(timestamp) >= reached);
}
