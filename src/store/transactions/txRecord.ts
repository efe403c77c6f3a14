import { flatExt } from '@/store/models/txRecords';
import type { TxRecord } from '@/store/models/types';
import type { OwnTxFields } from '@/store/transactions/historyTx';

export type Tx = TxRecord;

const ownFields: Record<keyof OwnTxFields, true> = {
  id: true,
  ext: true,
  isLocal: true,
  nftTxContext: true,
  rawTx: true,
  rawSignParams: true,
  speedTo: true,
  speedFrom: true,
  firstRetryBlock: true,
  retryCount: true,
  hasReceipt: true,
  noReceiptCount: true,
  replacedRecheckTimes: true,
  _err_nonce_too_low: true,
};

/** A server's word on a transaction, without what only the app writes. */
export const readServerTx = <Record extends object>(record: Record): Record =>
  Object.fromEntries(
    Object.entries(flatExt(record)).filter(([field]) => !Object.hasOwn(ownFields, field)),
  ) as Record;
