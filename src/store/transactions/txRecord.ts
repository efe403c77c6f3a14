import { isToken, isUpperCaseEqual } from '@/base/addresses/addresses';
import { flatExt } from '@/store/models/txRecords';
import type { TxRecord } from '@/store/models/types';
import { type OwnTxFields, type TokenInfo, TxType } from '@/store/transactions/historyTx';

export type Tx = TxRecord;

const ownFields: Record<keyof OwnTxFields, true> = {
  id: true,
  ext: true,
  isLocal: true,
  paidAt: true,
  isPaymentRead: true,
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

/** In seconds. The phone's own clock counts where it was noted, since servers move the other; else `now` does. */
export const getAge = ({ paidAt, timestamp }: Pick<Tx, 'paidAt' | 'timestamp'>, now: number): number =>
  paidAt === undefined ? now - Number(timestamp) : Date.now() / 1000 - paidAt;

const PAYMENT_FIELDS = [
  'txType',
  'txTo',
  'target',
  'value',
  'counterparty',
  'contractAddress',
  'amount',
  'symbol',
  'decimal',
] as const satisfies (keyof Tx)[];

const withLogos = (own: TokenInfo[] = [], told: TokenInfo[] = []): TokenInfo[] =>
  own.map((token) => ({
    ...token,
    logoUrl: token.logoUrl || told.find(({ address }) => isUpperCaseEqual(address, token.address))?.logoUrl,
  }));

/** A server's word on a transaction; whom this phone has paid, and how much, it knows itself. */
export function withOwnPayment<Record extends Partial<Tx>>(told: Record, own: Tx | null | undefined): Record {
  if (!own?.isPaymentRead) return told;
  const { tokenFlow, tokenInfo, unit } = own;
  // Nothing moves where a payment has failed.
  const hasFlow = tokenFlow && told.tokenFlow?.length !== 0;
  // Histories have forms of their own, in which a field too many has a meaning.
  const known = PAYMENT_FIELDS.filter((field) => told[field] !== undefined && own[field] !== undefined);
  // Of a token's payment, the coin's history has the fee alone.
  const isFeeOnly = told.txType === TxType.ETHER_GAS_USED && isToken(own.contractAddress);
  // Records of most coins have it in place of a symbol.
  const isNamedByUnit = told.symbol !== undefined && own.symbol === undefined && unit;
  return {
    ...told,
    ...Object.fromEntries(known.map((field) => [field, own[field]])),
    ...(isFeeOnly && { txType: told.txType }),
    ...(isNamedByUnit && { symbol: String(unit).toUpperCase() }),
    isPaymentRead: true,
    ...(hasFlow && { tokenFlow, tokenInfo: withLogos(tokenInfo, told.tokenInfo) }),
  };
}
