import { isEthereumMainnetOrEthereumGoerli } from '@/base/caip2';
import type { ChainType } from '@/base/chainTypes';
import { is } from '@/base/is';
import type { AssetTokenRecord } from '@/store/models/types';
import { getCoinDecimal, getCoinSymbol } from '@/store/tokens/decimals';
import { getNotDisplayRiskTokenState } from '@/store/tokens/risk';
import { toAddressKey } from '@/store/tokens/sorting';
import type { SourceToken } from '@/store/tokens/types';

interface WithAddress {
  address: string;
}

/** The first token of each address. */
function indexTokens<Token extends WithAddress>(tokens: readonly Token[]) {
  const index = new Map<string, Token>();
  for (const token of tokens) {
    const key = toAddressKey(token.address);
    if (!index.has(key)) index.set(key, token);
  }
  return {
    has: ({ address }: WithAddress) => index.has(toAddressKey(address)),
    get: ({ address }: WithAddress) => index.get(toAddressKey(address)),
    all: () => [...index.values()],
  };
}

/** The listed token, or a copy of the stored one of the same address. */
const preferStored = (sourceData: SourceToken[], assetTokens: AssetTokenRecord[]) => {
  const stored = indexTokens(assetTokens);
  return sourceData.map((token): SourceToken => ({ ...(stored.get(token) ?? token) }));
};

/** The chain's own coins, then the tokens that the account has dealt with. */
export const getUserRelatedTokens = (
  sourceData: SourceToken[],
  assetTokens: AssetTokenRecord[],
): SourceToken[] =>
  indexTokens([
    ...assetTokens.filter(({ isMain }) => isMain),
    ...preferStored(
      sourceData.filter(({ associated }) => associated),
      assetTokens,
    ),
  ]).all();

const PROPOSED = 'SYSTEM';

/** Tokens that the backend proposes; `visible` is empty for those the wallet does not hold. */
export function getRecomendTokens(sourceData: SourceToken[], assetTokens: AssetTokenRecord[]) {
  const stored = indexTokens(assetTokens);
  return sourceData
    .filter(({ mode }) => mode === PROPOSED)
    .map((token) => ({ ...(stored.get(token) ?? { ...token, visible: '' as const }) }));
}

const LISTED_FIELDS = [
  'address',
  'symbol',
  'decimal',
  'name',
  'unit',
  'logo',
  'logoUrl',
  'balance',
  'verified',
  'associated',
  'risk',
  'riskInfo',
  'message',
  'messageType',
  'transferable',
  'precision',
] as const;

type ListedToken = WithAddress & Partial<Record<(typeof LISTED_FIELDS)[number] | 'mode', unknown>>;

/** What a list may say of a token; the price comes from the market. */
export const readListedToken = (token: ListedToken) =>
  ({
    ...Object.fromEntries(
      LISTED_FIELDS.flatMap((field) => (token[field] === undefined ? [] : [[field, token[field]]])),
    ),
    // Some servers write numbers as texts, or none at all.
    ...(token.decimal !== undefined && {
      decimal: is.numberLike(token.decimal) ? Number(token.decimal) : null,
    }),
    ...(token.mode === PROPOSED && { mode: PROPOSED }),
  }) as Pick<SourceToken, 'address' | 'symbol' | 'decimal'>;

/** The backend's list in the form the store keeps; balances that the app has fetched stay. */
export function genSourceDataToken({
  oldSourceData,
  chainId,
  tokens,
  chainType,
  walletAddress,
}: {
  oldSourceData: SourceToken[];
  chainId: number | string;
  tokens: ListedToken[];
  chainType: ChainType;
  walletAddress: string;
}): SourceToken[] {
  const known = indexTokens(oldSourceData);
  return tokens.map((listed) => {
    const token = readListedToken(listed);
    const old = known.get(token);
    return {
      ...token,
      decimal: getCoinDecimal({ chainType, address: token.address }) ?? token.decimal,
      symbol: getCoinSymbol({ chainType, chainId, address: token.address }) ?? token.symbol,
      chainType,
      walletAddress,
      chainId,
      ...(old?.balance !== undefined && { balance: old.balance }),
    };
  });
}

/** Whether the wallet shows its coin alone, or not even that yet, while the backend tells of tokens for the first time. */
export const checkNewWalletTokenDatas = (
  oldSourceData: SourceToken[],
  newSourceData: SourceToken[],
  currentTokens: AssetTokenRecord[],
): boolean =>
  currentTokens.length <= 1 &&
  (oldSourceData.length === 0 || (oldSourceData.length === 1 && newSourceData.length > 1));

/** The tokens to offer to the user as newly found. */
export function genNewTokenFromWalletCurrentDatas(
  isNewWallet: boolean,
  caip2: string,
  lists: {
    oldSourceData: SourceToken[];
    newSourceData: SourceToken[];
    currentTokens: AssetTokenRecord[];
    oldNewTokens: SourceToken[];
  },
): SourceToken[] {
  const { oldSourceData, newSourceData, currentTokens, oldNewTokens } = lists;
  const associated = newSourceData.filter((token) => token.associated);
  if (isNewWallet) return associated.filter(({ verified }) => !verified);

  const known = indexTokens<WithAddress>([
    ...oldSourceData.filter((token) => token.associated),
    ...currentTokens,
  ]);
  const listed = indexTokens(newSourceData);
  const stillNew = isEthereumMainnetOrEthereumGoerli(caip2) ? oldNewTokens.filter(listed.has) : oldNewTokens;
  return indexTokens([...stillNew, ...associated.filter((token) => !known.has(token))]).all();
}

const NO_RISK = { riskLevel: 0, message: '', messageType: '' };

/** What a fresh backend list changes in the wallet's own tokens. */
export function genAssetTokenFromWalletCurrentDatas(
  isNewWallet: boolean,
  caip2: string,
  isShowingAll: boolean,
  { newSourceData, currentTokens }: { newSourceData: SourceToken[]; currentTokens: AssetTokenRecord[] },
): { needUpdateAssetToken: SourceToken[]; needDeleteAssetTokeIds: string[] } {
  if (isNewWallet) {
    const owned = newSourceData.filter(({ associated, verified }) => associated && verified);
    return {
      needUpdateAssetToken: owned.map((token) => ({ ...token, visible: 'OPEN' })),
      needDeleteAssetTokeIds: [],
    };
  }

  const current = indexTokens(currentTokens);
  const refreshed = newSourceData.filter(current.has).map(({ balance: _, ...token }) => token);
  if (!isEthereumMainnetOrEthereumGoerli(caip2)) {
    return { needUpdateAssetToken: refreshed, needDeleteAssetTokeIds: [] };
  }

  const listed = indexTokens(newSourceData);
  const isUnwanted = (token: AssetTokenRecord) =>
    token.riskInfo ? !isShowingAll && getNotDisplayRiskTokenState(token) : token.risk === 1;
  // What the backend has just said about a token's risk holds over the older mark.
  const unrated = currentTokens.filter(
    (token) => !token.riskInfo && token.risk === 0 && !listed.get(token)?.riskInfo,
  );
  return {
    needUpdateAssetToken: [
      ...refreshed,
      ...unrated.map(({ balance: _, ...token }) => ({ ...token, riskInfo: NO_RISK })),
    ],
    needDeleteAssetTokeIds: currentTokens
      .filter((token) => !listed.has(token) && isUnwanted(token))
      .map(({ id }) => id),
  };
}
