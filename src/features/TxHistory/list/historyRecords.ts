import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { is } from '@/base/is';
import { formatTxWithTime } from '@/services/api/walletApi';
import { genNextTxId } from '@/store/models/ids';
import { dispatch } from '@/store/storeAccessor';
import type { HistoryTx } from '@/store/transactions/historyTx';
import { isInValidNonce } from '@/store/transactions/nonce';
import { isFailed, isNotConfirmed } from '@/store/transactions/statuses';
import { createTx, deleteTx } from '@/store/transactions/transactions';
import { withOwnPayment } from '@/store/transactions/txRecord';
import { selectTxById } from '@/store/transactions/txSelectors';
import { forgetRows } from '@/wallet/senders/sentRows';

/** A record with the labels that a list shows. */
export type ListedTx = HistoryTx & { id: string; dateStr: string; dateTime: string };

export const PAGE_SIZE = 15;
/** The short lists end here; the full ones go on. */
export const MAX_SHOWN = 100;

/** The node's receipt outweighs the service's word on how a payment has ended. */
const withReceipt = <Record extends HistoryTx>(told: Record, own: HistoryTx | null | undefined): Record => {
  if (!own?.hasReceipt) return told;
  const { status, blockNumber, fee, hasReceipt } = own;
  return { ...told, status, blockNumber, fee, hasReceipt };
};

export const toListedTx = (tx: HistoryTx): ListedTx => ({
  ...formatTxWithTime(tx),
  id: tx.id ?? genNextTxId(tx),
});

/** For the store: the labels depend on the device's time zone. */
export const withoutLabels = ({ dateStr: _, dateTime: __, ...tx }: ListedTx): HistoryTx => tx;

/** Replaces stored records. */
export function updateNewTxs(oldRecords: HistoryTx[], newRecords: HistoryTx[]): void {
  const ids = oldRecords.flatMap(({ id }) => id ?? []);
  forgetRows(ids);
  if (ids.length > 0) dispatch(deleteTx(ids));
  if (newRecords.length > 0) dispatch(createTx(newRecords));
}

const isOpen = ({ status }: HistoryTx) => isNotConfirmed(status);

/** The service's record, as the device knows the payment to stand. No mere claim ends one that waits as failed. */
export function withKnownStatus<Record extends HistoryTx>(answer: Record): Record {
  const own = selectTxById(genNextTxId({ ...answer, tokenAddress: null })) as HistoryTx | null;
  const told = withOwnPayment(answer, own);
  return own && isOpen(own) && isFailed(told.status)
    ? { ...told, status: own.status }
    : withReceipt(told, own);
}

const isSameTx = (one: HistoryTx, other: HistoryTx) => isUpperCaseEqual(one.txHash, other.txHash);

const wantsSameNonce = (one: HistoryTx, other: HistoryTx) =>
  !isInValidNonce(one.nonce) &&
  Number(one.nonce) === Number(other.nonce) &&
  isUpperCaseEqual(one.txFrom, other.txFrom);

/** What the device has signed, and for which account: a speed-up pays once more with these. */
const SIGNED_FIELDS = [
  'txHash',
  'address',
  'walletAddress',
  'txFrom',
  'nonce',
  'chainType',
  'chainId',
  'caip2',
  'rawTx',
  'rawSignParams',
  'speedTo',
  'paidAt',
];

/** With what the app alone knows of its payment: without it the payment could not be sped up or sent again. */
function withLocalFields(remote: HistoryTx, local: HistoryTx): HistoryTx {
  const { isLocal, ...known } = local;
  const isOwn = Boolean(isLocal || local.rawTx);
  const told = Object.entries(remote).filter(
    ([field, value]) => !is.nil(value) && !(isOwn && SIGNED_FIELDS.includes(field)),
  );
  return { ...known, ...Object.fromEntries(told) };
}

/** Whether the device's record gives way to that of the service. One that waits does so for no mere claim. */
function isSuperseded(own: HistoryTx, told: HistoryTx): boolean {
  const isClaim = isOpen(own) && !told.hasReceipt;
  if (isSameTx(told, own)) return !(isClaim && isFailed(told.status));
  return !isOpen(told) && wantsSameNonce(told, own) && !own.hasReceipt && !isClaim;
}

/**
 * Compares the service's records with those of the device. A final one takes the place of all that wanted its
 * nonce; one that still waits takes the place of its own record alone and keeps what only the device knows.
 * `claims` are the final ones that decide on a payment that waits: a node's receipt has to bear them out.
 */
export function mergeRecords(local: HistoryTx[], remote: HistoryTx[]) {
  const superseded = local.filter((own) => remote.some((told) => isSuperseded(own, told)));
  const records = remote.flatMap((answer) => {
    const own = local.find((record) => isSameTx(record, answer));
    if (!own) return answer;
    const told = withOwnPayment(answer, own);
    if (own.hasReceipt) return withReceipt(told, own);
    if (isOpen(told)) return withLocalFields(told, own);
    return isSuperseded(own, told) ? told : [];
  });
  const claims = remote.filter(
    (told) =>
      !isOpen(told) && local.some((own) => isOpen(own) && (isSameTx(told, own) || wantsSameNonce(told, own))),
  );
  return { superseded, records, claims };
}

/** A copy of what the service has; the app's own records are more than that. */
export const isCached = (tx: HistoryTx): boolean => !tx.isLocal && !isOpen(tx);
