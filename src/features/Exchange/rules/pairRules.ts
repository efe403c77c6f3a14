import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { type ChainId, parseChainIdToNum } from '@/base/caip2';
import { ADDRESS_ETH } from '@/base/constants';
import { compareAddress } from '@/chains/ethereum/callData';
import type { PairToken, TradingPair } from '@/services/api/market';
import { newSelector } from '@/store/selectors';
import type { RootState } from '@/store/state';
import { selectAllAssetTokens } from '@/store/tokens/tokenSelectors';

type PairId = TradingPair['id'];
type Compare = (one: TradingPair, other: TradingPair) => number;

/** Contracts of wrapped ether by chain id. */
export const WETH: Partial<Record<number, string>> = {
  1: '0xC02aaA39b223FE8D0A0e5C4F27eAD9083C756Cc2',
  5: '0xB4FBF271143F4FBf7B91A5ded31805e42b2208d6',
};

export const isQuandrel = ({ market }: TradingPair) => market === 'Quandrel';
export const isInstantEx = ({ instantExEnabled }: TradingPair) => Boolean(instantExEnabled);
export const isMarketEnabled = ({ marketEnabled }: TradingPair) => Boolean(marketEnabled);
export const isTradingEnabled = ({ tradingEnabled }: TradingPair) => Boolean(tradingEnabled);

const selectHeldSymbols = newSelector(
  (state: RootState) => selectAllAssetTokens(state),
  (tokens) => new Set(tokens.map(({ symbol }) => symbol?.toUpperCase())),
);

export const isAssetTokenPair = ({ anchored, base }: TradingPair) =>
  Boolean(anchored) && selectHeldSymbols().has(base.symbol.toUpperCase());

export const isWethToken = (token: Pick<PairToken, 'contractAddress'>, chainId: ChainId) =>
  compareAddress(token.contractAddress, WETH[parseChainIdToNum(chainId)]);

export const isEther = ({ contractAddress }: Pick<PairToken, 'contractAddress'>) =>
  compareAddress(contractAddress, ADDRESS_ETH);

export const isEthWethPair = (
  { base, quote }: Pick<TradingPair, 'base'> & Partial<Pick<TradingPair, 'quote'>>,
  chainId: ChainId,
) => quote !== undefined && isWethToken(base, chainId) && isEther(quote);

export const isSamePairId = (one: PairId, other: PairId) => Number(one) === Number(other);

export const isContainPairId = (ids: PairId[] | undefined, id: PairId) =>
  ids?.some((candidate) => isSamePairId(candidate, id)) ?? false;

/** By code units, the same in every language. */
export function sortByLetter(one: string, other: string): number {
  if (one === other) return 0;
  return one > other ? 1 : -1;
}

export const sortPairsByRank: Compare = (one, other) => (other.rank ?? 0) - (one.rank ?? 0);

export const sortPairsBySymbol: Compare = (one, other) =>
  sortByLetter(one.quote.symbol, other.quote.symbol) || sortByLetter(one.base.symbol, other.base.symbol);

export const sortMarket: Compare = (one, other) =>
  sortPairsByRank(one, other) || sortPairsBySymbol(one, other);

const isOwnVenue = ({ market }: TradingPair) => isUpperCaseEqual(market, 'QUANDREL');

export const sortAutoAddedOptional: Compare = (one, other) =>
  Number(isOwnVenue(other)) - Number(isOwnVenue(one)) || sortPairsBySymbol(one, other);

export const sortMode = { normal: 'normal', down: 'down', up: 'up' } as const;
export type SortMode = keyof typeof sortMode;

const changeOf = ({ change }: TradingPair) => Number(change ?? 0);

/** "up" puts the larger change first. */
export const sortTypeFuncStack: Record<Exclude<SortMode, 'normal'>, Compare> = {
  up: (one, other) => changeOf(other) - changeOf(one),
  down: (one, other) => changeOf(one) - changeOf(other),
};
