/*
 * Reads transaction records out of the store's session tables and hands them out as lists by
 * wallet, address, token, account, network or chain. Lookups by address go through one helper that
 * tries several spellings, after which the selectors narrow the rows by network or token and put
 * them newest first. Records name their network in two ways, so some selectors match CAIP-2 ids,
 * some chain ids, and the one for a wallet's history joins both.
 */
import { isUpperCaseEqual, toChecksumAddress } from '@/base/addresses/addresses';
import { type ChainType, chainTypes } from '@/base/chainTypes';
import type { AssetTokenRecord, NetworkRecord, WalletRecord } from '@/store/models/types';
import { newSelector, newSessionSelector } from '@/store/selectors';
import type { Session } from '@/store/session';
import type { RootState } from '@/store/state';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { isNotConfirmed } from '@/store/transactions/statuses';
import type { Tx } from '@/store/transactions/txRecord';
import { isSameChainId, selectStoredNetworkOfWallet } from '@/store/wallets/walletNetwork';
import { selectWalletById } from '@/store/wallets/walletSelectors';

/**
 * One shared array, so that empty answers keep the same reference from call to call. It must not
 * be changed in place.
 */
const NO_TXS: Tx[] = [];

/**
 * Missing or unreadable values count as 0, so a record without a timestamp sorts as the oldest
 * instead of turning the comparison into NaN.
 */
const toNumber = (value: unknown) => Number(value) || 0;

/** Newest first; the wallet server numbers those of one moment. */
export const sortByTimestamp = (one: Tx, other: Tx): number =>
  toNumber(other.timestamp) - toNumber(one.timestamp) || toNumber(other.rowId) - toNumber(one.rowId);

/**
 * Records hold an address as the wallet, a node or a server writes it. Looking for these spellings finds the
 * rows through the table's indexes, without a walk through all transactions.
 */
const getSpellings = (address: string) =>
  new Set([
    address,
    toChecksumAddress(address, chainTypes.ETHEREUM),
    address.toLowerCase(),
    address.toUpperCase(),
  ]);

/**
 * The set drops equal spellings; an address already in lower case would otherwise be looked up
 * twice and its rows returned twice. Rows come grouped by spelling, not by time, so callers that
 * need an order must sort.
 */
const getTxsOfAddress = ({ Tx }: Session, field: 'address' | 'walletAddress', address: string) =>
  [...getSpellings(address)].flatMap((spelling) => Tx.where(field, spelling).toRefArray());

type NetworkKey = Pick<NetworkRecord, 'caip2' | 'chainId' | 'chainType'>;

/** The address's records on one network: newer ones name it by CAIP-2 id, older ones by chain id. */
const getTxsOnNetwork = (session: Session, address: string, network: NetworkKey): Tx[] => {
  // The two lookups cannot return the same record: the first demands a CAIP-2 id, the second
  // demands that there is none. Older records may also lack a chain type, and then the chain id
  // alone decides.
  const { caip2, chainId, chainType } = network;
  return [
    ...getTxsOfAddress(session, 'walletAddress', address).filter((tx) => tx.caip2 && tx.caip2 === caip2),
    ...getTxsOfAddress(session, 'address', address).filter(
      (tx) =>
        !tx.caip2 && isSameChainId(tx.chainId, chainId) && (!tx.chainType || tx.chainType === chainType),
    ),
  ].sort(sortByTimestamp);
};

/**
 * Sorting works in place, hence the copy of the table's array.
 */
export const selectAllTxs = newSessionSelector(({ Tx }) => [...Tx.all().toRefArray()].sort(sortByTimestamp));

/**
 * An empty id and an unknown one both give null, never undefined.
 */
export const selectTxById = newSessionSelector(
  ({ Tx }, id: string | null | undefined) => (id && Tx.withId(id)?.ref) || null,
);

/**
 * Unlike its neighbours, this list is not sorted.
 */
export const selectTxsByChain = newSessionSelector(({ Tx }, chainType: ChainType | null | undefined): Tx[] =>
  chainType ? Tx.where('chainType', chainType).toRefArray() : [],
);

/** The wallet's transactions on its current network. */
export const selectTxsByWalletId = newSessionSelector(
  (state: RootState, walletId: string) => selectWalletById(state, walletId)?.address,
  (state: RootState, walletId: string) => selectStoredNetworkOfWallet(state, walletId),
  (session, address, network) => (address && network ? getTxsOnNetwork(session, address, network) : NO_TXS),
);

/** The transactions of an address on a network that need not be the wallet's current one. */
export const selectTxsByAddress = newSessionSelector(
  (_state: RootState, address: string) => address,
  (_state: RootState, _address: string, { caip2 }: NetworkKey) => caip2,
  (_state: RootState, _address: string, { chainId }: NetworkKey) => chainId,
  (_state: RootState, _address: string, { chainType }: NetworkKey) => chainType,
  (session, address, caip2, chainId, chainType) =>
    getTxsOnNetwork(session, address, { caip2, chainId, chainType }),
);

/**
 * Matches the contract address and chain id, whereas selectTxsByToken matches the token address
 * and CAIP-2 id.
 */
export const selectTxsByAssetToken = newSessionSelector(
  (state: RootState, assetTokenId: string) => selectAssetTokenById(state, assetTokenId)?.walletAddress,
  (state: RootState, assetTokenId: string) => selectAssetTokenById(state, assetTokenId)?.address,
  (state: RootState, assetTokenId: string) => selectAssetTokenById(state, assetTokenId)?.chainId,
  (session, walletAddress, tokenAddress, chainId) => {
    // An unknown asset token id leaves both undefined and ends here with an empty list.
    if (!walletAddress || !tokenAddress) return NO_TXS;
    return getTxsOfAddress(session, 'address', walletAddress)
      .filter(
        (tx) => isUpperCaseEqual(tx.contractAddress, tokenAddress) && isSameChainId(tx.chainId, chainId),
      )
      .sort(sortByTimestamp);
  },
);

/** The records of an account that carry the network's CAIP-2 id. */
const getTxsOfAccount = (session: Session, address: string, caip2: string) =>
  getTxsOfAddress(session, 'walletAddress', address).filter((tx) => tx.caip2 === caip2);

/**
 * The inputs are single strings taken from the arguments, so a new token object with the same
 * contents gives equal inputs.
 */
export const selectTxsByToken = newSessionSelector(
  (_state: RootState, token: Pick<AssetTokenRecord, 'walletAddress' | 'address'>) => token.walletAddress,
  (_state: RootState, token: Pick<AssetTokenRecord, 'walletAddress' | 'address'>) => token.address,
  (_state: RootState, _token: unknown, network: Pick<NetworkRecord, 'caip2'>) => network.caip2,
  (session, walletAddress, tokenAddress, caip2) =>
    getTxsOfAccount(session, walletAddress, caip2)
      .filter((tx) => isUpperCaseEqual(tx.tokenAddress, tokenAddress))
      .sort(sortByTimestamp),
);

/** The account's transactions of the native coin. */
export const selectTxsByAccount = newSessionSelector(
  (_state: RootState, wallet: Pick<WalletRecord, 'address'>) => wallet.address,
  (_state: RootState, _wallet: unknown, network: Pick<NetworkRecord, 'caip2'>) => network.caip2,
  (session, address, caip2) =>
    getTxsOfAccount(session, address, caip2)
      .filter((tx) => !tx.tokenAddress)
      .sort(sortByTimestamp),
);

/**
 * Takes the arguments of selectTxsByAccount and keeps its order, so token transfers are left out
 * here too.
 */
export const selectPendingTxsByAccount = newSelector(selectTxsByAccount, (txs) =>
  txs.filter(({ status }) => isNotConfirmed(status)),
);

/**
 * Covers all addresses, but older records without a CAIP-2 id are not found.
 */
export const selectTxsByNetwork = newSessionSelector(
  (_state: RootState, network: Pick<NetworkRecord, 'caip2'>) => network.caip2,
  ({ Tx }, caip2) => [...Tx.where('caip2', caip2).toRefArray()].sort(sortByTimestamp),
);
