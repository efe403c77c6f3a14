/*
 * Reads a wallet's token records, the per-account token lists and the DeFi assets from the store,
 * and turns stored balances into whole units; nothing here writes. Records are found by wallet and
 * chain, while the lists lie under a key made of account id and kind. The usual balance lookup
 * tries the record first and then the account's backend list, and the two checks at the end
 * compare a balance with an amount. Selectors get the state as first argument inside other
 * selectors and are called without it from plain functions.
 */
import { type ChainType, isEthereum, isTron } from '@/app/base/chainTypes';
import { ENV } from '@/app/base/constants';
import { type BigNumber, type Numeric, toBN } from '@/app/base/math';
import { selectEnv } from '@/app/localData/globalSelectors';
import { genAssetTokenId } from '@/app/models/ids';
import type { AssetTokenRecord, NetworkRecord, WalletRecord } from '@/app/models/types';
import { newSelector, newSessionSelector } from '@/app/store/selectors';
import type { Session } from '@/app/store/session';
import type { RootState } from '@/app/store/state';
import { fromDecimalToUnit } from '@/chains/format/formatHub';
import {
  genAccountId,
  isEqualChainId,
  isEthereumMainnetOrEthereumGoerli,
  parseCaip2FromVelmora,
} from '@/chains/networks/caip2';
import { selectNetworkByWallet } from '@/chains/networks/selectNetwork';
import { isSameChainId, selectStoredNetworkOfWallet } from '@/wallet/records/walletNetwork';
import { selectWalletById } from '@/wallet/records/walletSelectors';
import { SortType, sortTokensBy, toAddressKey } from '@/wallet/tokens/sorting';
import type { DeFiAssets, SourceToken } from '@/wallet/tokens/types';

export { formatLogo, formatTokenLogo } from '@/wallet/tokens/logos';
export {
  checkTokenHighRiskFromRiskInfo,
  checkTokenRiskFromRiskInfo,
  getNotDisplayRiskTokenState,
  getRiskLevelParams,
  RiskLevel,
} from '@/wallet/tokens/risk';
export { calcPrice, SortType, sortTokens, sortTokensBy } from '@/wallet/tokens/sorting';
export {
  checkNewWalletTokenDatas,
  genAssetTokenFromWalletCurrentDatas,
  genNewTokenFromWalletCurrentDatas,
  genSourceDataToken,
  getRecomendTokens,
  getUserRelatedTokens,
} from '@/wallet/tokens/tokenLists';
export type { DeFiAssets, RiskInfo, SourceToken } from '@/wallet/tokens/types';

type ChainId = number | string | null | undefined;
type TokenListKind = 'SourceData' | 'NewTokens' | 'TokenSequence';

/** The most tokens that a wallet shows. */
export const MAX_VISIBLE_ASSETTOKEN_COUNT = 100;

/**
 * One shared array for every missing list, so that repeated reads return the same reference; a new
 * [] each time would look like a change to whatever compares by identity. It must not be mutated.
 */
const NO_TOKENS: never[] = [];
/**
 * Stands in until the store has an entry for the address and chain, so callers can read the fields
 * without a null check and tell loading from an empty result.
 */
const LOADING_DEFI: DeFiAssets = { total_value: 0, protocol_list: [], loading: true };

/** The key of one of an account's lists: "SourceData", "NewTokens" or "TokenSequence". */
export const genTokenKey = (accountId: string, kind: TokenListKind | (string & {})) => `${accountId}-${kind}`;

/**
 * The cast is unchecked: the caller has to pair each kind with its item type, as SourceData with
 * SourceToken and TokenSequence with string.
 */
const getList = <Item>({ assetToken }: RootState, accountId: string, kind: TokenListKind) =>
  (assetToken.token?.[genTokenKey(accountId, kind)] ?? NO_TOKENS) as Item[];

const newListSelector = <Item>(kind: TokenListKind) =>
  newSelector(
    (state: RootState, accountId: string) => getList<Item>(state, accountId, kind),
    (list) => list,
  );

export const selectAssetToken = newSelector(
  ({ assetToken }: RootState) => assetToken,
  (assetToken) => assetToken,
);

export const selectAllAssetTokens = newSessionSelector(({ AssetToken }) => AssetToken.all().toRefArray());

/**
 * An empty id and an id without a record both give null, never undefined.
 */
export const selectAssetTokenById = newSessionSelector(
  ({ AssetToken }, id: string | null | undefined) => (id && AssetToken.withId(id)?.ref) || null,
);

export const selectAssetTokensByChain = newSessionSelector(
  ({ Chain }, chainType: ChainType) => Chain.withId(chainType)?.assetTokens.toRefArray() ?? [],
);

/**
 * Matches on the wallet first and the chain second, and keeps hidden tokens; callers filter by
 * visibility themselves.
 */
const getTokensOnChain = ({ AssetToken }: Session, walletId: string, chainId: ChainId) =>
  AssetToken.where('walletId', walletId)
    .toRefArray()
    .filter((token) => isSameChainId(token.chainId, chainId));

/**
 * Follows the wallet's current network. Without a stored network the result is empty, not the
 * tokens of all chains.
 */
export const selectAssetTokensByWallet = newSessionSelector(
  (_state: RootState, walletId: string) => walletId,
  (state: RootState, walletId: string) => selectStoredNetworkOfWallet(state, walletId)?.chainId,
  (session, walletId, chainId) => (chainId === undefined ? [] : getTokensOnChain(session, walletId, chainId)),
);

export const selectMainAssetTokenByWallet = newSelector(
  selectAssetTokensByWallet,
  (tokens) => tokens.find(({ isMain }) => isMain) ?? null,
);

/**
 * Covers all the wallet's chains, and keeps the main token even when it is hidden, unlike
 * selectVisibleAssetTokens, which drops it.
 */
export const selectAvailableAssetTokensByWallet = newSessionSelector(({ AssetToken }, walletId: string) =>
  AssetToken.where('walletId', walletId)
    .toRefArray()
    .filter(({ visible, isMain }) => visible === 'OPEN' || isMain),
);

/** The tokens that the wallet shows on a network, which need not be its current one. */
export const selectVisibleAssetTokens = newSessionSelector(
  (_state: RootState, walletId: string) => walletId,
  (_state: RootState, _walletId: string, chainId: ChainId) => chainId,
  (session, walletId, chainId) =>
    getTokensOnChain(session, walletId, chainId).filter(({ visible }) => visible === 'OPEN'),
);

export const selectSourceData = newListSelector<SourceToken>('SourceData');
export const selectTokenSequence = newListSelector<string>('TokenSequence');

/**
 * Takes the caip2 of the given network, not of the wallet's current one, so that the list and
 * sequence used for sorting belong to the same network as the tokens.
 */
const getAccountId = (state: RootState, walletId: string, { caip2 }: Pick<NetworkRecord, 'caip2'>) =>
  genAccountId(caip2, selectWalletById(state, walletId)?.address ?? '');

export const selectSortedAssetTokensByWallet = newSelector(
  (state: RootState, walletId: string, network: NetworkRecord) =>
    selectVisibleAssetTokens(state, walletId, network.chainId),
  (state: RootState, walletId: string) => {
    const wallet = selectWalletById(state, walletId);
    // The wallet's own choice wins. Without one, Tron wallets sort by VALUE and the others by
    // DEFAULT.
    return wallet?.tokenSortType ?? (isTron(wallet?.chainType) ? SortType.VALUE : SortType.DEFAULT);
  },
  (state: RootState, walletId: string, network: NetworkRecord) =>
    selectSourceData(state, getAccountId(state, walletId, network)),
  (state: RootState, walletId: string, network: NetworkRecord) =>
    selectTokenSequence(state, getAccountId(state, walletId, network)),
  (_state: RootState, _walletId: string, { caip2 }: NetworkRecord) =>
    isEthereumMainnetOrEthereumGoerli(caip2),
  (tokens, sortType, sourceData, sequence, isMainnetOrGoerli) =>
    sortTokensBy(sortType, tokens, sourceData, sequence, isMainnetOrGoerli),
);

/** The tokens found for the account, as the wallet's own records where it has them already. */
export const selectNewTokens = newSessionSelector(
  (state: RootState, accountId: string) => getList<SourceToken>(state, accountId, 'NewTokens'),
  (_state: RootState, _accountId: string, walletId: string) => walletId,
  (state: RootState, _accountId: string, walletId: string) =>
    selectStoredNetworkOfWallet(state, walletId)?.chainId,
  ({ AssetToken }, newTokens, walletId, currentChainId): SourceToken[] => {
    if (newTokens.length === 0) return newTokens;
    // The chain is part of the key because one address can exist on several chains: on chains 1
    // and 56 it gives two keys, so a record on one is not taken for a token on the other.
    const toKey = (address: string, chainId: ChainId) => `${chainId}-${toAddressKey(address)}`;
    const stored = new Map(
      AssetToken.where('walletId', walletId)
        .toRefArray()
        .map((token) => [toKey(token.address, token.chainId), token]),
    );
    return newTokens.map((token) => {
      // A listed token without a chain id counts as being on the wallet's current chain.
      const own = stored.get(toKey(token.address, token.chainId ?? currentChainId));
      // The record replaces the listed token whole, with no merging of fields. The copy keeps
      // callers from holding the store's own object.
      return own ? { ...own } : token;
    });
  },
);

export const selectDeFiAssets = newSelector(
  ({ assetToken }: RootState, address: string, chainId: number | string) =>
    assetToken.defi?.[`${address}-${chainId}`] as DeFiAssets | undefined,
  (assets) => assets ?? LOADING_DEFI,
);

/** The tokens that a fresh backend list is held against. */
export const genAssetTokensFromWalletAndChain = (
  chainType: ChainType,
  walletId: string,
  chainId: ChainId,
): AssetTokenRecord[] => {
  const tokens = selectAvailableAssetTokensByWallet(walletId);
  // Only Ethereum-type wallets are narrowed to the chain; for other chain types chainId has no
  // effect here.
  return isEthereum(chainType) ? tokens.filter((token) => isSameChainId(token.chainId, chainId)) : tokens;
};

type Owner = Pick<WalletRecord, 'chainType' | 'address' | 'networkConfig'>;

/**
 * Stored balances are strings in the token's smallest unit: "1500000" with decimal 6 becomes 1.5.
 */
const toUnits = ({ balance, decimal }: { balance?: string; decimal: number }): BigNumber =>
  fromDecimalToUnit(balance, decimal);

/** The account on the network of the given chain id, which need not be the wallet's current one. */
function getAccountIdOnChain(wallet: Owner, chainId: ChainId): string {
  const network = selectNetworkByWallet(wallet as WalletRecord);
  // No chain id means the current network, whose stored caip2 is used as it is. For another chain
  // the caip2 is built from the chain id and type, so no network record is needed.
  const isCurrent = chainId === undefined || chainId === null || isEqualChainId(chainId, network?.chainId);
  const caip2 = isCurrent ? network?.caip2 : parseCaip2FromVelmora({ chainId, chainType: wallet.chainType });
  return genAccountId(caip2 ?? '', wallet.address);
}

function getSourceBalance(tokenAddress: string, wallet: Owner, chainId: ChainId): BigNumber {
  const key = toAddressKey(tokenAddress);
  const token = selectSourceData(getAccountIdOnChain(wallet, chainId)).find(
    ({ address }) => toAddressKey(address) === key,
  );
  // Zero covers three cases: no list, a token that isn't in it, and a listed token without a
  // balance.
  return token?.balance === undefined ? toBN(0) : toUnits(token);
}

/** A balance in whole units; 0 for a token that the app doesn't know of. */
export function getAssetBalanceBN(tokenAddress: string, wallet: Owner, chainId?: ChainId): BigNumber {
  const { chainType, address: walletAddress } = wallet;
  const onChain = chainId ?? selectNetworkByWallet(wallet as WalletRecord)?.chainId;
  const token = selectAssetTokenById(
    genAssetTokenId({ chainId: onChain, chainType, walletAddress, tokenAddress }),
  );
  // A stored balance of "0" is an answer and ends the lookup; only a missing record or balance
  // falls back to the list. The original chainId is passed on, since getAccountIdOnChain resolves
  // a missing one itself.
  return token?.balance === undefined ? getSourceBalance(tokenAddress, wallet, chainId) : toUnits(token);
}

/** As above; in production only the backend's list counts. */
export const getSourceTokenBalanceBN = (tokenAddress: string, wallet: Owner, chainId?: ChainId): BigNumber =>
  selectEnv() === ENV.PRODUCTION
    ? getSourceBalance(tokenAddress, wallet, chainId)
    : getAssetBalanceBN(tokenAddress, wallet, chainId);

export interface BalanceQuery {
  /**
   * The token's address; the owner's comes from currentWallet.
   */
  address: string;
  /** In whole units. */
  amount: Numeric;
  currentWallet: Owner;
  chainId?: ChainId;
}

/**
 * An exact match is enough: a balance of 1.5 covers an amount of 1.5 but not 1.6. An unknown token
 * counts as 0, so any positive amount fails.
 */
export const checkBalance = ({ address, amount, currentWallet, chainId }: BalanceQuery): boolean =>
  getAssetBalanceBN(address, currentWallet, chainId).gte(toBN(amount));

/**
 * In production this ignores the wallet's own records, so it can differ from checkBalance for the
 * same query.
 */
export const checkSourceDataBalance = ({ address, amount, currentWallet, chainId }: BalanceQuery): boolean =>
  getSourceTokenBalanceBN(address, currentWallet, chainId).gte(toBN(amount));
