import { isEos, isEthereum, isFilecoin, isSubstrate } from '@/base/chainTypes';
import { genTxId } from '@/store/models/ids';
import type { TxRecord } from '@/store/models/types';

const parseExt = (ext: string): object => {
  try {
    const fields = JSON.parse(ext);
    return typeof fields === 'object' && fields !== null ? fields : {};
  } catch {
    return {};
  }
};

/** Merges the fields that a record carries as JSON text in `ext`. */
export const flatExt = <Record extends { ext?: unknown }>(record: Record): Record =>
  typeof record.ext === 'string' ? { ...record, ...parseExt(record.ext) } : record;

const getActionIndex = ({ chainType, actionNumber, eventIndex, rowId }: TxRecord) => {
  if (isEos(chainType)) return actionNumber;
  return isEthereum(chainType) || isSubstrate(chainType) ? eventIndex : rowId;
};

/** The id of a record that brings none and isn't one of an account's history. */
export const genRecordId = (record: TxRecord): string =>
  genTxId({ ...record, actionIndex: getActionIndex(record) });

/** Records that may have been stored first without their action index. EVM sends stand beside such a record. */
const isStoredWithoutIndex = ({ chainType, direction }: TxRecord) =>
  (isEthereum(chainType) && direction !== 'SEND') || isSubstrate(chainType) || isFilecoin(chainType);

/** Gives records their ids and removes those that a record with an action index replaces. */
export function updateTx<Records extends TxRecord[]>(
  records: Records,
  put: (record: TxRecord) => void,
  remove: (id: string) => void,
  exists: (id: string) => boolean,
): Records {
  for (const record of records) {
    if (record.caip2) {
      put(record);
      continue;
    }
    const { chainType, txHash, contractAddress, direction, chainId } = record;
    const key = { chainType, txHash, contractAddress, direction, chainId };
    const flat = flatExt(record);
    const id = flat.id || genRecordId(record);
    if (isStoredWithoutIndex(record)) {
      const plainId = genTxId(key);
      if (plainId !== id && exists(plainId)) remove(plainId);
    }
    put({ ...flat, id });
  }
  return records;
}
