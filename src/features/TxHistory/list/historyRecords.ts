import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { is } from '@/base/is';
import { formatTxWithTime } from '@/services/api/walletApi';
import { genNextTxId } from '@/store/models/ids';
import type { TxRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import type { HistoryTx } from '@/store/transactions/historyTx';
import { isInValidNonce } from '@/store/transactions/nonce';
import { isNotConfirmed } from '@/store/transactions/statuses';
import { createTx, deleteTx } from '@/store/transactions/transactions';
import { forgetRows } from '@/wallet/senders/sentRows';

/** A record with the labels that a list shows. */
export type ListedTx = HistoryTx & { id: string; dateStr: string; dateTime: string };

export const PAGE_SIZE = 15;
/** The short lists end here; the full ones go on. */
export const MAX_SHOWN = 100;

export const toListedTx = (tx: HistoryTx): ListedTx => ({
  ...formatTxWithTime(tx),
  id: tx.id ?? genNextTxId(tx),
});

/** For the store: the labels depend on the device's time zone. */
export const withoutLabels = ({ dateStr: _, dateTime: __, ...tx }: ListedTx): HistoryTx => tx as HistoryTx;

/** Replaces stored records. */
export function updateNewTxs(oldRecords: HistoryTx[], newRecords: HistoryTx[]): void {
  const ids = oldRecords.flatMap(({ id }) => id ?? []);
  forgetRows(ids);
  if (ids.length > 0) dispatch(deleteTx(ids));
  if (newRecords.length > 0) dispatch(createTx(newRecords as TxRecord[]));
}

const isOpen = ({ status }: HistoryTx) => isNotConfirmed(status);

const isSameTx = (one: HistoryTx, other: HistoryTx) => isUpperCaseEqual(one.txHash, other.txHash);

const wantsSameNonce = (one: HistoryTx, other: HistoryTx) =>
  !isInValidNonce(one.nonce) &&
  Number(one.nonce) === Number(other.nonce) &&
  isUpperCaseEqual(one.txFrom, other.txFrom);

/** With what the app alone knows of its payment: without it the payment could not be sped up or sent again. */
function withLocalFields(remote: HistoryTx, local: HistoryTx): HistoryTx {
  const { isLocal: _, ...known } = local;
  const told = Object.entries(remote).filter(([, value]) => !is.nil(value));
  return { ...known, ...Object.fromEntries(told) } as HistoryTx;
}

/**
 * Compares the service's records with those of the device. A final one takes the place of all that wanted its
 * nonce; one that still waits takes the place of its own record alone and keeps what only the device knows.
 */
export function mergeRecords(local: HistoryTx[], remote: HistoryTx[]) {
  const superseded = local.filter((own) =>
    remote.some((told) => isSameTx(told, own) || (!isOpen(told) && wantsSameNonce(told, own))),
  );
  const records = remote.map((told) => {
    const own = isOpen(told) && local.find((record) => isSameTx(record, told));
    return own ? withLocalFields(told, own) : told;
  });
  return { superseded, records };
}

/** A copy of what the service has; the app's own records are more than that. */
export const isCached = (tx: HistoryTx): boolean => !tx.isLocal && !isOpen(tx);
