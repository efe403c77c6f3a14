import type dayjs from 'dayjs';
import { type ChainType, findByChain, isEos } from '@/base/chainTypes';
import { dateLib } from '@/base/date';
import type { OneOrMore } from '@/base/lists';
import type { TxRecord } from '@/store/models/types';
import { getTimestamp } from '@/store/serverTime';
import { dispatch } from '@/store/storeAccessor';
import {
  CONFIRM_NUMBER_MAP,
  getTimeLimit,
  hasAccountNonce,
  isFailed,
  isNotConfirmed,
  isTimeout,
  txStatus,
} from '@/store/transactions/statuses';
import type { Tx } from '@/store/transactions/txRecord';
import { selectTxById, selectTxsByWalletId } from '@/store/transactions/txSelectors';
import { selectStoredNetworkOfWallet } from '@/store/wallets/walletNetwork';
import { selectWalletById } from '@/store/wallets/walletSelectors';

export const CREATE_TX = 'CREATE_TX';
export const UPDATE_TX = 'UPDATE_TX';
export const DELETE_TX = 'DELETE_TX';

export const createTx = (txs: OneOrMore<TxRecord>) => ({ type: CREATE_TX, payload: txs });
/** Changes only the given fields of the stored record. */
export const updateTx = (fields: Partial<Tx> & { id: string }) => ({ type: UPDATE_TX, payload: fields });
export const deleteTx = (id: OneOrMore<string>) => ({ type: DELETE_TX, payload: { id } });

export function checkTxIsConfirmed(
  blockNumber: number | null | undefined,
  latestBlock: number | null | undefined,
  chainType: ChainType,
): boolean {
  if (!blockNumber || blockNumber < 0) return false;
  return !latestBlock || latestBlock - blockNumber > (findByChain(CONFIRM_NUMBER_MAP, chainType) ?? 0);
}

const MAX_STORED_OUTPUTS = 10;

export const isLagerUTXO = ({ vin, vout }: Pick<Tx, 'vin' | 'vout'>): boolean =>
  Array.isArray(vin) && Array.isArray(vout) && vin.length + vout.length > MAX_STORED_OUTPUTS;

/** Drops the inputs and outputs of records that hold very many. */
export function makeLagerUTXOTxSmallers(txs: Tx[]): void {
  const large = txs.filter(isLagerUTXO);
  // The caller's list may be older than the store.
  const shrink = (tx: Tx) => ({ ...(selectTxById(tx.id) ?? tx), vin: null, vout: null });
  if (large.length > 0) dispatch(createTx(large.map(shrink)));
}

/** Gives up waiting for transactions that no block has taken within the chain's time limit. */
export function makePendingTxsTimeout(txs: Tx[], chainType: ChainType): void {
  const latestStart = getTimestamp() - getTimeLimit(chainType) / 1000;
  // The caller's list may be older than the store.
  const late = txs.flatMap(({ id }) => {
    const tx = selectTxById(id);
    const isWaiting = tx && isNotConfirmed(tx.status) && !isTimeout(tx.status) && tx.blockNumber === -1;
    return isWaiting && Number(tx.timestamp) <= latestStart ? [{ ...tx, status: txStatus.timeout }] : [];
  });
  if (late.length > 0) dispatch(createTx(late));
}

const MAX_KEPT_TXS = 50;
const TIMEOUT_KEPT_FOR = 10 * 24 * 3600;

function getExpendableTxIds(walletId: string): string[] {
  // Nobody else keeps the history of networks that the user has added.
  if (selectStoredNetworkOfWallet(walletId)?.isSystem === false) return [];
  const hasServerHistory = isEos(selectWalletById(walletId)?.chainType);
  const earliestTimeout = getTimestamp() - TIMEOUT_KEPT_FOR;
  let kept = 0;
  return selectTxsByWalletId(walletId)
    .filter(({ status, timestamp }) => {
      const isOpen = isNotConfirmed(status) && !isTimeout(status);
      if (isOpen || (!hasServerHistory && kept < MAX_KEPT_TXS)) {
        kept += 1;
        return false;
      }
      return !(isTimeout(status) && Number(timestamp) > earliestTimeout);
    })
    .flatMap(({ id }) => id ?? []);
}

/** Keeps a wallet's open and newest transactions; the wallet server has the rest. */
export const deleteTxsByWalletIds = (walletIds: string[]): void => {
  dispatch(deleteTx(walletIds.flatMap(getExpendableTxIds)));
};

const isNonceOrdered = ({ chainType, direction, nonce }: Tx) =>
  hasAccountNonce(chainType) && direction === 'SEND' && Number(nonce) > 0;

/** Newest first; among themselves, sends with a nonce follow their nonces. */
export function getSortedTxs(txs: Tx[]): Tx[] {
  const sorted = [...txs].sort((one, other) => Number(other.timestamp) - Number(one.timestamp));
  const sends = sorted
    .filter(isNonceOrdered)
    .sort((one, other) => Number(other.nonce) - Number(one.nonce))
    .values();
  return sorted.map((tx) => (isNonceOrdered(tx) ? (sends.next().value as Tx) : tx));
}

export type TxFilter = 'ALL' | 'SEND' | 'RECEIVE' | 'FAILED';

export function getTxVisible(
  { direction, status }: Pick<Tx, 'direction' | 'status'>,
  filter: TxFilter | (string & {}),
): boolean {
  if (filter === 'FAILED') return isFailed(status);
  return filter === 'SEND' || filter === 'RECEIVE' ? direction === filter : true;
}

/** A counterparty as the wallet server offers it. */
export interface Counterparty {
  displayName: string;
  label: string;
}

export interface TxFilterSelection {
  txTypes: string[];
  toAddresses: Counterparty[];
  /** One at most. */
  txState: string[];
}

export interface HistoryFilters {
  /** Any time within the wanted month. */
  selectDate?: dayjs.ConfigType;
  selectBiz: TxFilterSelection;
}

export interface HistoryQuery {
  tsStart?: number;
  tsEnd?: number;
  txTypes?: string[];
  toAddresses?: Counterparty[];
  status?: string;
}

/** The wallet server's query for a choice of filters. */
export function getArbListQuery({
  selectDate,
  selectBiz: { txTypes, toAddresses, txState },
}: HistoryFilters): HistoryQuery {
  const month = selectDate ? dateLib(selectDate) : undefined;
  return {
    ...(month && { tsStart: month.startOf('month').unix(), tsEnd: month.endOf('month').unix() }),
    ...(txTypes.length > 0 && { txTypes }),
    ...(toAddresses.length > 0 && { toAddresses }),
    ...(txState.length > 0 && { status: txState[0] }),
  };
}
