import { flatExt } from '@/store/models/txRecords';
import type { TxRecord } from '@/store/models/types';

/** A transaction record with the fields that senders, trackers and history add to it. */
export type Tx = TxRecord & {
  /** -1 without a block. */
  blockNumber?: number | null;
  /** The height that the wallet server had reached when it told of the transaction. */
  latestBlockNumber?: number | null;
  /** Signed transaction and sign parameters, kept until the transaction is final. */
  rawTx?: unknown;
  rawSignParams?: Record<string, unknown> | null;
  /** Counted rebroadcasts: the height of the first one, and how many there were. */
  firstRetryBlock?: number;
  retryCount?: number;
  /** The final status is that of the node's receipt. */
  hasReceipt?: boolean;
  /** How often no receipt was found after the nonce was taken. */
  noReceiptCount?: number;
  replacedRecheckTimes?: number;
  /** The node refused a rebroadcast since the nonce was taken. */
  _err_nonce_too_low?: boolean;
  /** Inputs and outputs on chains of the Bitcoin family. */
  vin?: unknown[] | null;
  vout?: unknown[] | null;
  /** The order of rows on the wallet server. */
  rowId?: number | string;
};

const OWN_FIELDS = [
  'id',
  'ext',
  'isLocal',
  'rawTx',
  'rawSignParams',
  'speedTo',
  'speedFrom',
  'firstRetryBlock',
  'retryCount',
  'hasReceipt',
  'noReceiptCount',
  'replacedRecheckTimes',
  '_err_nonce_too_low',
];

/**
 * A server's word on a transaction, without what only the app writes: what it has signed, how speed-ups are
 * linked, and what its trackers count.
 */
export const readServerTx = <Record extends object>(record: Record): Record =>
  Object.fromEntries(
    Object.entries(flatExt(record)).filter(([field]) => !OWN_FIELDS.includes(field)),
  ) as Record;
