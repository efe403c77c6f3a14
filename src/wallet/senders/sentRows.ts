import { captureException, doNothing } from '@/base/errorReporter';
import { keyValueStorage } from '@/platform/keyValueStorage';
import { selectDiffTime } from '@/store/localData/globalSelectors';
import { genNextTxId, genTxId } from '@/store/models/ids';
import { dispatch } from '@/store/storeAccessor';
import { TxStatus, type TxStatusValue, txStatus } from '@/store/transactions/statuses';
import { createTx, deleteTx, updateTx } from '@/store/transactions/transactions';
import type { Tx } from '@/store/transactions/txRecord';
import { selectTxById } from '@/store/transactions/txSelectors';

// The store writes its rows some time after they have changed. Until it has, notes keep what an app that ends
// would forget: a payment that is lost would be made a second time, and one that was refused would be sent again.

/** Lies within the store's own prefix: whatever empties the store removes the notes as well. */
const KEY_PREFIX = 'reduxPersist:SENDING_TX:';
/** Longer than a node may take to answer and the store to write, also with many rows on a slow phone. */
const KEPT_FOR = 30_000;

/** The current time in seconds, with its fraction. */
export const getExactTimestamp = (): number => Date.now() / 1000 + selectDiffTime();

/** With the time by the phone's own clock, unless the payment was made before. */
export const withPaidAt = (row: Tx): Tx => ({ ...row, paidAt: row.paidAt ?? Date.now() / 1000 });

function getRowId({ caip2, walletAddress, tokenAddress, ...row }: Tx): string {
  const { chainType, chainId, txHash, contractAddress, direction } = row;
  if (caip2 && walletAddress) return genNextTxId({ caip2, walletAddress, txHash, tokenAddress });
  const actionIndex = row.actionNumber ?? row.rowId;
  return genTxId({ chainType, chainId, txHash, contractAddress, direction, actionIndex });
}

const timers = new Map<string, ReturnType<typeof setTimeout>>();

function forget(id: string): void {
  clearTimeout(timers.get(id));
  timers.delete(id);
  keyValueStorage.removeItem(KEY_PREFIX + id).catch(doNothing);
}

function forgetLater(id: string): void {
  clearTimeout(timers.get(id));
  timers.set(
    id,
    setTimeout(() => forget(id), KEPT_FOR),
  );
}

/** Something better stands for these rows by now: their notes must not bring them back. */
export const forgetRows = (ids: string[]): void => ids.filter((id) => timers.has(id)).forEach(forget);

/** Notes the row, or with null that there is to be none. */
async function note(id: string, row: Tx | null): Promise<void> {
  forgetLater(id);
  try {
    await keyValueStorage.setItem(KEY_PREFIX + id, JSON.stringify(row));
  } catch (error) {
    // The store remembers it all the same, only a little later.
    captureException(error);
  }
}

export interface KeptRow {
  id: string;
  /** The row was there before: an earlier attempt may have reached the network. */
  isOld: boolean;
}

/**
 * Stores the row of a transaction and resolves once the device remembers it, also when the app ends at once.
 * `statusAfterEnd` is the status that the row then begins with.
 */
export async function keepRow(given: Tx, statusAfterEnd = given.status): Promise<KeptRow> {
  const row = withPaidAt(given);
  const id = getRowId(row);
  if (selectTxById(id)) return { id, isOld: true };
  await note(id, { ...row, id, status: statusAfterEnd });
  dispatch(createTx({ ...row, id }));
  return { id, isOld: false };
}

/** Removes the row of a transaction that the network has refused. */
export async function dropRow(id: string): Promise<void> {
  dispatch(deleteTx(id));
  await note(id, null);
}

const changeStatus = (id: string, from: TxStatusValue[], fields: Partial<Tx>) => {
  const status = selectTxById(id)?.status;
  if (from.some((known) => known === status)) dispatch(updateTx({ ...fields, id }));
};

/** The network has taken the transaction, perhaps one that had been given up. A tracker may know more by now. */
export function markAsTaken(id: string): void {
  const renewed = {
    status: TxStatus.PENDING,
    timestamp: getExactTimestamp(),
    paidAt: Date.now() / 1000,
  };
  changeStatus(id, [txStatus.unsubmit, txStatus.timeout], renewed);
  void note(id, selectTxById(id));
}

/** Nobody knows whether the network has the transaction: a tracker is to send it again. */
export const markAsUnsubmitted = (id: string): void =>
  changeStatus(id, [txStatus.pending], { status: TxStatus.UNSUBMIT });

function readNote(text: string | null): Tx | null | undefined {
  try {
    return text === null ? undefined : JSON.parse(text);
  } catch (error) {
    captureException(error);
    return undefined;
  }
}

function restoreRow(id: string, row: Tx | null): void {
  if (!row) dispatch(deleteTx(id));
  else if (!selectTxById(id)) dispatch(createTx(row));
  else if (row.status === txStatus.unsubmit) markAsUnsubmitted(id);
}

/** Brings the rows up to what was known when the app ended. */
export async function restoreSentRows(): Promise<void> {
  const keys = (await keyValueStorage.getAllKeys()).filter((key) => key.startsWith(KEY_PREFIX));
  for (const [key, text] of keys.length > 0 ? await keyValueStorage.multiGet(keys) : []) {
    const id = key.slice(KEY_PREFIX.length);
    const row = readNote(text);
    if (row !== undefined) restoreRow(id, row);
    forgetLater(id);
  }
}
