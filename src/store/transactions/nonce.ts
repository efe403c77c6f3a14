import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { decodeFromCAIP2, parseCaip2FromVelmora } from '@/base/caip2';
import { type ChainType, chainTypes, isEthereum, isFilecoin } from '@/base/chainTypes';
import { genNextTxId, genTxId, genWalletId } from '@/store/models/ids';
import { dispatch } from '@/store/storeAccessor';
import { hasAccountNonce, isNotConfirmed, type TxStatusValue, txStatus } from '@/store/transactions/statuses';
import { createTx, deleteTx, updateTx } from '@/store/transactions/transactions';
import type { Tx } from '@/store/transactions/txRecord';
import { selectTxById, selectTxsByAddress, selectTxsByWalletId } from '@/store/transactions/txSelectors';

type ChainId = number | string | null | undefined;

export interface Sender {
  walletAddress: string;
  chainType: ChainType;
  /** Which EVM network is meant; the wallet's current one when left out. */
  chainId?: ChainId;
}

export const isInValidNonce = (value: unknown, radix = 10): boolean =>
  Number.isNaN(Number.parseInt(String(value), radix));

const hasNonce = ({ nonce }: Tx) => !isInValidNonce(nonce);

/** The nonce of an incoming transaction is another account's. Rows of the wallet server name no direction. */
export const isOwnSend = ({ direction, txFrom, walletAddress, address }: Tx): boolean =>
  direction ? direction === 'SEND' : !txFrom || isUpperCaseEqual(txFrom, walletAddress ?? address);

export const isAheadSpeedupTx = (tx: Tx): boolean => Boolean(tx.speedTo);
export const isTrailSpeedupTx = (tx: Tx): boolean => Boolean(tx.speedFrom && !tx.speedTo);

/** The sender's own transactions with a nonce, newest first. */
function getNumberedSends({ walletAddress, chainType, chainId }: Sender): Tx[] {
  const caip2 =
    isEthereum(chainType) && chainId !== null && chainId !== undefined
      ? parseCaip2FromVelmora({ chainId, chainType })
      : null;
  const txs =
    caip2 && chainId
      ? selectTxsByAddress(walletAddress, { caip2, chainId, chainType })
      : selectTxsByWalletId(genWalletId(chainType, walletAddress));
  return txs.filter((tx) => isOwnSend(tx) && hasNonce(tx));
}

const getPendingSends = (sender: Sender) =>
  getNumberedSends(sender).filter((tx) => tx.status === txStatus.pending && !isAheadSpeedupTx(tx));

/** The waiting transaction that a new one with this nonce would compete with. */
export const getPendingTxWithSameNonce = ({
  nonce,
  ...sender
}: Sender & { nonce: number | string }): Tx | undefined =>
  getPendingSends(sender).find((tx) => Number(tx.nonce) === Number(nonce));

/** The nonce after the account's and after those of all waiting transactions. */
export const getNextContinuedNonce = ({ nonce, ...sender }: Sender & { nonce: number | string }): number =>
  Math.max(Number(nonce), ...getPendingSends(sender).map((tx) => Number(tx.nonce))) + 1;

/** The account's own nonce, or one behind the transactions that wait already when one of them has it. */
export const getFreeNonce = (place: Sender & { nonce: number }): number =>
  getPendingTxWithSameNonce(place) ? getNextContinuedNonce(place) : place.nonce;

export const isNonceTaken = (nonce: Tx['nonce'], accountNonce: number | string): boolean =>
  !isInValidNonce(nonce) && Number(accountNonce) > Number(nonce);

function followLinks(tx: Pick<Tx, 'id' | 'speedFrom' | 'speedTo'>, link: 'speedFrom' | 'speedTo'): string[] {
  const ids: string[] = [];
  for (let next = selectTxById(tx[link]); next?.id; next = selectTxById(next[link])) {
    if (next.id === tx.id || ids.includes(next.id)) break;
    ids.push(next.id);
  }
  return ids;
}

/** The other members of a chain of speed-ups, oldest first. */
export const getSpeedupChainTxIds = (tx: Tx): string[] => [
  ...followLinks(tx, 'speedFrom').reverse(),
  ...followLinks(tx, 'speedTo'),
];

/** What a transaction and its speed-ups have come to; nothing when that record is no longer stored. */
export function getLatestSpeedup(tx: Pick<Tx, 'id' | 'speedTo'>): Tx | null {
  const latest = selectTxById(followLinks(tx, 'speedTo').at(-1) ?? tx.id);
  return latest?.speedTo ? null : latest;
}

function findReplacement(replaced: Tx, txHash: string, contractAddress?: string | null): Tx | null {
  const { chainType, direction, chainId, caip2, walletAddress, tokenAddress } = replaced;
  const contract = contractAddress ?? replaced.contractAddress;
  const byChain = selectTxById(genTxId({ chainType, direction, chainId, txHash, contractAddress: contract }));
  if (byChain || !caip2 || !walletAddress) return byChain;
  const key = { caip2, walletAddress, txHash };
  // A new record bears no token address until the wallet server tells of it.
  return selectTxById(genNextTxId({ ...key, tokenAddress })) ?? selectTxById(genNextTxId(key));
}

/** Links a transaction to the one that was sent to replace it. */
export function createSpeedupRelationship(
  { id }: Pick<Tx, 'id'>,
  newHash: string,
  contractAddress?: string | null,
): void {
  const replaced = selectTxById(id);
  const replacement = replaced && findReplacement(replaced, newHash, contractAddress);
  if (!replaced?.id || !replacement?.id) return;
  dispatch(
    createTx([
      { ...replaced, speedTo: replacement.id },
      { ...replacement, speedFrom: replaced.id },
    ]),
  );
}

/** Leaves of a chain of speed-ups only the member that became final. */
export function deleteSpeedupRelatedTx({ id }: Pick<Tx, 'id'>): void {
  const tx = selectTxById(id);
  if (!tx?.id || !(tx.speedTo || tx.speedFrom)) return;
  dispatch(deleteTx(getSpeedupChainTxIds(tx)));
  dispatch(updateTx({ id: tx.id, speedTo: undefined, speedFrom: undefined }));
}

/** Marks the account's other waiting sends with this nonce: the chain takes only one. */
export function makeSameNonceTxAsReplaced(tx: Tx): void {
  const walletAddress = tx.walletAddress ?? tx.address;
  if (!walletAddress || !hasNonce(tx) || Number(tx.nonce) === 0) return;
  const { chainType = chainTypes.ETHEREUM, chainId = decodeFromCAIP2(tx.caip2)?.chainId } = tx;
  for (const other of getNumberedSends({ walletAddress, chainType, chainId })) {
    const isLost =
      Number(other.nonce) === Number(tx.nonce) && other.txHash !== tx.txHash && isNotConfirmed(other.status);
    if (isLost && other.id) updateTxStatus({ id: other.id }, txStatus.replaced);
  }
}

/** Changes the status alone. */
export function updateTxStatus({ id }: { id: string }, status: TxStatusValue): true {
  dispatch(updateTx({ id, status }));
  return true;
}

/** The list without transactions that a speed-up has superseded. */
export const filterTxsWithoutSpeeded = <Record extends Tx>(txs: Record[], chainType: ChainType): Record[] =>
  hasAccountNonce(chainType) ? txs.filter((tx) => !isAheadSpeedupTx(tx)) : txs;

export const isChainIdEqual = (tx: Tx, chainId: ChainId): boolean =>
  isFilecoin(tx.chainType) || String(tx.chainId) === String(chainId);

export const isTxRetryAble = (tx: Tx): boolean => tx.status === txStatus.unsubmit && Boolean(tx.rawTx);

/** The pause between rebroadcasts doubles with each counted one. */
export const shouldSkipRetryThisTime = (
  { firstRetryBlock, retryCount = 0 }: Tx,
  latestBlock: number,
): boolean => Boolean(firstRetryBlock) && latestBlock - Number(firstRetryBlock) <= 2 ** retryCount - 2;

export function updateRetryCount({ id }: Pick<Tx, 'id'>, latestBlock?: number | null): void {
  const tx = selectTxById(id);
  if (!latestBlock || !tx?.id) return;
  dispatch(
    updateTx({
      id: tx.id,
      firstRetryBlock: tx.firstRetryBlock ?? latestBlock,
      retryCount: (tx.retryCount ?? 0) + 1,
    }),
  );
}

type MatchedError = { message?: string } | null | undefined;

export const isErrorMatchImported = (error: MatchedError): boolean =>
  error?.message === 'transaction_was_already_imported';
export const isErrorMatchReplaced = (error: MatchedError): boolean => error?.message === 'nonce_too_low';
