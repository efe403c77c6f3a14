import { captureException, doNothing } from '@/app/base/errorReporter';
import { selectDiffTime } from '@/app/localData/globalSelectors';
import { genNextTxId, genTxId, type TxKey } from '@/app/models/ids';
import { dispatch } from '@/app/store/storeAccessor';
import { keyValueStorage } from '@/platform/keyValueStorage';
import {
  createTx,
  deleteTx,
  selectTxById,
  type Tx,
  TxStatus,
  updateTx,
} from '@/wallet/transactions/transactions';

const KEY_PREFIX = 'SENDING_TX:';
/** By then the store has written its rows, even many of them on a slow phone. */
const STORE_WRITTEN_MS = 10_000;

/** The current time in seconds, with its fraction. */
export const getExactTimestamp = (): number => Date.now() / 1000 + selectDiffTime();

function getRowId({ caip2, walletAddress, tokenAddress, ...row }: Tx): string {
  const { chainType, chainId, txHash, contractAddress, direction } = row;
  if (caip2 && walletAddress) return genNextTxId({ caip2, walletAddress, txHash, tokenAddress });
  const actionIndex = (row.actionNumber ?? row.rowId) as TxKey['actionIndex'];
  return genTxId({ chainType, chainId, txHash, contractAddress, direction, actionIndex });
}

export interface KeptRow {
  id: string;
  /** The row was there before. */
  isOld: boolean;
}

/**
 * Stores the row of a transaction and resolves once the device remembers it, also when the app ends at once:
 * a payment that the app forgot would be made a second time. The store itself writes its rows later.
 */
export async function keepRow(row: Tx): Promise<KeptRow> {
  const id = getRowId(row);
  if (selectTxById(id)) return { id, isOld: true };
  const record = { ...row, id };
  dispatch(createTx(record));
  try {
    await keyValueStorage.setItem(KEY_PREFIX + id, JSON.stringify(record));
    setTimeout(() => forget(id), STORE_WRITTEN_MS);
  } catch (error) {
    // The store remembers the row all the same, only a little later.
    captureException(error);
  }
  return { id, isOld: false };
}

const forget = (id: string) => keyValueStorage.removeItem(KEY_PREFIX + id).catch(doNothing);

/** Removes the row of a transaction that the network has refused. */
export function dropRow(id: string): void {
  dispatch(deleteTx(id));
  void forget(id);
}

/** The network has taken a transaction that waited to be sent. A tracker may know more by now. */
export function markAsTaken(id: string): void {
  const isWaiting = selectTxById(id)?.status === TxStatus.UNSUBMIT;
  if (isWaiting) dispatch(updateTx({ id, status: TxStatus.PENDING }));
}

/** Brings back the rows that the store had not written when the app ended. */
export async function restoreSentRows(): Promise<void> {
  const keys = (await keyValueStorage.getAllKeys()).filter((key) => key.startsWith(KEY_PREFIX));
  if (keys.length === 0) return;
  const rows = (await keyValueStorage.multiGet(keys)).flatMap(([, text]) =>
    text ? [JSON.parse(text) as Tx] : [],
  );
  const lost = rows.filter(({ id }) => !selectTxById(id));
  if (lost.length > 0) dispatch(createTx(lost));
  setTimeout(() => void keyValueStorage.multiRemove(keys).catch(doNothing), STORE_WRITTEN_MS);
}
