/*
 * Turns zkSync's history entries into the rows of one token's page and sorts rows into days.
 * `toHistoryItems` keeps the entries that concern the token, converts their amounts and times, and
 * derives status and direction through two helpers. `groupByDay` works on such rows, and
 * `isSameHash` matches hashes whose prefixes differ.
 */
import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { ADDRESS_ETH } from '@/base/constants';
import { dateLib } from '@/base/date';
import { fromDecimalToUnit } from '@/base/format/numbers';
import type { ZksyncToken } from '@/store/localData/featureRecords';
import type { ZksyncHistoryTx } from './restClient';
import { sortTxByTime } from './zksyncState';

export interface ZksyncTxItem {
  hash: string;
  /** In whole units. */
  amount: string;
  /** In seconds. */
  timestamp: number;
  contractAddress: string;
  symbol: string;
  decimal: number;
  type: string;
  subType?: 'Send' | 'Receive';
  from?: string;
  to?: string;
  /** In base units. */
  fee?: string;
  /** The token's id on zkSync, 0 for ether; of the app's own entries the token's address. */
  feeToken?: number | string;
  status: 'FAILED' | 'SUCCESS' | 'PENDING';
  failedReason?: string | null;
}

const KINDS = ['Transfer', 'Deposit', 'Withdraw', 'ChangePubKey'];

/**
 * A failure outweighs everything else. A transfer succeeds as soon as it is committed; the other
 * kinds stay pending until they are verified.
 */
function getStatus({ fail_reason, verified, commited, tx }: ZksyncHistoryTx): ZksyncTxItem['status'] {
  if (fail_reason) return 'FAILED';
  return verified || (tx.type === 'Transfer' && commited) ? 'SUCCESS' : 'PENDING';
}

/**
 * Only the sender is compared, so a transfer to oneself counts as "Send".
 */
function getSubType(type: string, from: string | undefined, address: string): ZksyncTxItem['subType'] {
  if (type === 'ChangePubKey') return undefined;
  if (type === 'Deposit') return 'Receive';
  return type === 'Withdraw' || isUpperCaseEqual(from, address) ? 'Send' : 'Receive';
}

/** What a token's page shows of an account's history. */
export const toHistoryItems = (txs: ZksyncHistoryTx[], token: ZksyncToken, address: string): ZksyncTxItem[] =>
  txs
    .filter(({ tx }) => {
      // A deposit names its token inside `priority_op`, so both places are searched.
      const isOfToken = [tx.token, tx.priority_op?.token].includes(token.symbol);
      // A key change is listed under ether, whichever token paid its fee.
      const isOfEther = token.address === ADDRESS_ETH && tx.type === 'ChangePubKey';
      return KINDS.includes(tx.type) && (isOfToken || isOfEther);
    })
    .map((entry) => {
      const { type, fee, feeToken = 0, priority_op: deposit } = entry.tx;
      const isChange = type === 'ChangePubKey';
      const { amount = '0', from, to } = deposit ?? entry.tx;
      // A key change moves nothing, so it gets the amount "0" and no parties. For the others,
      // "5000000" with 6 decimals becomes "5". A deposit gets no `fee`, only the token id 0.
      return {
        hash: entry.hash,
        amount: isChange ? '0' : fromDecimalToUnit(amount, token.decimal).toFixed(),
        timestamp: Math.floor(Date.parse(entry.created_at) / 1000),
        contractAddress: token.address,
        symbol: token.symbol,
        decimal: token.decimal,
        type,
        subType: getSubType(type, from, address),
        ...(!isChange && { from, to }),
        ...(type === 'Deposit' ? { feeToken: 0 } : { fee, feeToken }),
        status: getStatus(entry),
        failedReason: entry.fail_reason,
      };
    });

/**
 * The last 64 digits are the hash itself, so "sync-tx:ab…" and "0xAB…" match if those digits
 * agree. Two undefined values are not the same hash.
 */
const HASH_DIGITS = 64;

/** One writes hashes with another prefix than the other. */
export const isSameHash = (one: unknown, other: unknown): boolean =>
  typeof one === 'string' &&
  typeof other === 'string' &&
  one.slice(-HASH_DIGITS).toLowerCase() === other.slice(-HASH_DIGITS).toLowerCase();

export interface Day {
  title: string;
  data: ZksyncTxItem[];
}

/** By local days, the newest first. */
export function groupByDay(items: ZksyncTxItem[]): Day[] {
  // A map keeps the order of insertion, so days come out in the order of the sorted rows.
  const days = new Map<string, ZksyncTxItem[]>();
  // Sorts a copy, as `sort` would reorder the caller's array.
  for (const item of [...items].sort(sortTxByTime)) {
    const title = dateLib(item.timestamp * 1000).format('YYYY年MM月DD日');
    days.set(title, [...(days.get(title) ?? []), item]);
  }
  return [...days].map(([title, data]) => ({ title, data }));
}
