import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { ENV, ULMET_ADDRESS } from '@/base/buildConfig';
import {
  genAccountId,
  isEqualChainId,
  isEthereumMainnetOrEthereumGoerli,
  parseCaip2FromVelmora,
} from '@/base/caip2';
import { type ChainType, chainTypes, isEthereum, isTron } from '@/base/chainTypes';
import { fromDecimalToUnit } from '@/base/format/numbers';
import { type BigNumber, type Numeric, toBN } from '@/base/math';
import { selectEnv } from '@/store/localData/globalSelectors';
import { genAssetTokenId } from '@/store/models/ids';
import type { AssetTokenRecord, NetworkRecord, WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { newSelector, newSessionSelector } from '@/store/selectors';
import type { Session } from '@/store/session';
import type { RootState } from '@/store/state';
import { SortType, sortTokensBy, toAddressKey } from '@/store/tokens/sorting';
import type { DeFiAssets, SourceToken } from '@/store/tokens/types';
import { isSameChainId, selectStoredNetworkOfWallet } from '@/store/wallets/walletNetwork';
import { selectWalletById } from '@/store/wallets/walletSelectors';

type ChainId = number | string | null | undefined;
type TokenListKind = 'SourceData' | 'NewTokens' | 'TokenSequence';

/** The most tokens that a wallet shows on one network. */
export const MAX_VISIBLE_ASSETTOKEN_COUNT = 100;

const NO_TOKENS: never[] = [];
const LOADING_DEFI: DeFiAssets = { total_value: 0, protocol_list: [], loading: true };

/** The key of one of an account's lists: "SourceData", "NewTokens" or "TokenSequence". */
export const genTokenKey = (accountId: string, kind: TokenListKind | (string & {})) => `${accountId}-${kind}`;

/** The key of the DeFi assets of an address on a chain. */
export const genDefiKey = (address: string, chainId: number | string) => `${address}-${chainId}`;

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

export const selectAssetTokenById = newSessionSelector(
  ({ AssetToken }, id: string | null | undefined) => (id && AssetToken.withId(id)?.ref) || null,
);

export const selectAssetTokensByChain = newSessionSelector(
  ({ Chain }, chainType: ChainType) => Chain.withId(chainType)?.assetTokens.toRefArray() ?? [],
);

const getTokensOnChain = ({ AssetToken }: Session, walletId: string, chainId: ChainId) =>
  AssetToken.where('walletId', walletId)
    .toRefArray()
    .filter((token) => isSameChainId(token.chainId, chainId));

export const selectAssetTokensByWallet = newSessionSelector(
  (_state: RootState, walletId: string) => walletId,
  (state: RootState, walletId: string) => selectStoredNetworkOfWallet(state, walletId)?.chainId,
  (session, walletId, chainId) => (chainId === undefined ? [] : getTokensOnChain(session, walletId, chainId)),
);

export const selectMainAssetTokenByWallet = newSelector(
  selectAssetTokensByWallet,
  (tokens) => tokens.find(({ isMain }) => isMain) ?? null,
);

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

const getAccountId = (state: RootState, walletId: string, { caip2 }: Pick<NetworkRecord, 'caip2'>) =>
  genAccountId(caip2, selectWalletById(state, walletId)?.address ?? '');

export const selectSortedAssetTokensByWallet = newSelector(
  (state: RootState, walletId: string, network: NetworkRecord) =>
    selectVisibleAssetTokens(state, walletId, network.chainId),
  (state: RootState, walletId: string) => {
    const wallet = selectWalletById(state, walletId);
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
    const toKey = (address: string, chainId: ChainId) => `${chainId}-${toAddressKey(address)}`;
    const stored = new Map(
      AssetToken.where('walletId', walletId)
        .toRefArray()
        .map((token) => [toKey(token.address, token.chainId), token]),
    );
    return newTokens.map((token) => {
      const own = stored.get(toKey(token.address, token.chainId ?? currentChainId));
      return own ? { ...own } : token;
    });
  },
);

export const selectDeFiAssets = newSelector(
  ({ assetToken }: RootState, address: string, chainId: number | string) =>
    assetToken.defi?.[genDefiKey(address, chainId)] as DeFiAssets | undefined,
  (assets) => assets ?? LOADING_DEFI,
);

/** The tokens that a fresh backend list is held against. */
export const genAssetTokensFromWalletAndChain = (
  chainType: ChainType,
  walletId: string,
  chainId: ChainId,
): AssetTokenRecord[] => {
  const tokens = selectAvailableAssetTokensByWallet(walletId);
  return isEthereum(chainType) ? tokens.filter((token) => isSameChainId(token.chainId, chainId)) : tokens;
};

type Owner = Pick<WalletRecord, 'chainType' | 'address' | 'networkConfig'>;

const toUnits = ({ balance, decimal }: { balance?: string; decimal: number }): BigNumber =>
  fromDecimalToUnit(balance, decimal);

/** The account on the network of the given chain id, which need not be the wallet's current one. */
function getAccountIdOnChain(wallet: Owner, chainId: ChainId): string {
  const network = selectNetworkByWallet(wallet);
  const isCurrent = chainId === undefined || chainId === null || isEqualChainId(chainId, network?.chainId);
  const caip2 = isCurrent ? network?.caip2 : parseCaip2FromVelmora({ chainId, chainType: wallet.chainType });
  return genAccountId(caip2 ?? '', wallet.address);
}

/** Nothing of a token that the backend doesn't list. */
function findSourceBalance(tokenAddress: string, wallet: Owner, chainId: ChainId): BigNumber | undefined {
  const key = toAddressKey(tokenAddress);
  const token = selectSourceData(getAccountIdOnChain(wallet, chainId)).find(
    ({ address }) => toAddressKey(address) === key,
  );
  return token?.balance === undefined ? undefined : toUnits(token);
}

/** A balance in whole units; 0 for a token that the app doesn't know of. */
export function getAssetBalanceBN(tokenAddress: string, wallet: Owner, chainId?: ChainId): BigNumber {
  const { chainType, address: walletAddress } = wallet;
  const onChain = chainId ?? selectNetworkByWallet(wallet)?.chainId;
  const token = selectAssetTokenById(
    genAssetTokenId({ chainId: onChain, chainType, walletAddress, tokenAddress }),
  );
  if (token?.balance !== undefined) return toUnits(token);
  return findSourceBalance(tokenAddress, wallet, chainId) ?? toBN(0);
}

/** A balance in whole units; in production the backend's list counts first. */
export function getSourceTokenBalanceBN(tokenAddress: string, wallet: Owner, chainId?: ChainId): BigNumber {
  const listed =
    selectEnv() === ENV.PRODUCTION ? findSourceBalance(tokenAddress, wallet, chainId) : undefined;
  return listed ?? getAssetBalanceBN(tokenAddress, wallet, chainId);
}

export interface BalanceQuery {
  address: string;
  /** In whole units. */
  amount: Numeric;
  currentWallet: Owner;
  chainId?: ChainId;
}

export const checkBalance = ({ address, amount, currentWallet, chainId }: BalanceQuery): boolean =>
  getAssetBalanceBN(address, currentWallet, chainId).gte(toBN(amount));

export const checkSourceDataBalance = ({ address, amount, currentWallet, chainId }: BalanceQuery): boolean =>
  getSourceTokenBalanceBN(address, currentWallet, chainId).gte(toBN(amount));

/** Whether the user holds the community token. */
export const hasULMET = (): boolean =>
  selectAssetTokensByChain(chainTypes.ETHEREUM).some(
    ({ address, balance }) => isUpperCaseEqual(address, ULMET_ADDRESS) && toBN(balance).gt(0),
  );
