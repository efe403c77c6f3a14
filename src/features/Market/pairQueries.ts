/*
 * Answers questions about the pairs held in `pairMemory`: the watchlist, the pairs of a venue, the
 * filter options of a screen, the tradable tokens and the same pair elsewhere. Pairs whose market
 * is disabled are left out of these results. The queries work on filtered copies, so the memory
 * keeps its order. Reading the watchlist can also write: pairs that join automatically are
 * dispatched to the store.
 */
import { isUpperCaseEqual } from '@/base/addresses/addresses';
import type { ChainId } from '@/base/caip2';
import {
  isAssetTokenPair,
  isContainPairId,
  isEther,
  isMarketEnabled,
  isQuandrel,
  isSamePairId,
  isTradingEnabled,
  isWethToken,
  type SortMode,
  sortAutoAddedOptional,
  sortByLetter,
  sortMarket,
  sortTypeFuncStack,
} from '@/features/Exchange/rules/pairRules';
import { t } from '@/i18n/translate';
import type { PairToken, TradingPair } from '@/services/api/market';
import { dispatch } from '@/store/storeAccessor';
import { updateAddedOptional } from './exchangePairStore';
import { getPairsFromMemory } from './pairMemory';

type PairId = TradingPair['id'];

/**
 * The pairs that the user keeps. With `isAutoAdding` those of the own venue and of the user's tokens join
 * them for good, unless the user has taken them out.
 */
export function getOptionalPairs(
  pairs: TradingPair[],
  addedIds: PairId[],
  removedIds?: PairId[],
  isAutoAdding = false,
): TradingPair[] {
  const enabled = pairs.filter(isMarketEnabled);
  // The result follows the order of `addedIds`. An id whose pair is unknown or disabled gives an
  // empty array, which `flatMap` flattens away.
  const kept = addedIds.flatMap((id) => enabled.find((pair) => isSamePairId(pair.id, id)) ?? []);
  // Without a list of removed ids nothing joins, even when `isAutoAdding` is set, as a pair that
  // the user took out couldn't be told from a new one.
  if (!isAutoAdding || !removedIds) return kept;

  const joining = enabled
    .filter((pair) => isQuandrel(pair) || isAssetTokenPair(pair))
    .filter(({ id }) => !isContainPairId(addedIds, id) && !isContainPairId(removedIds, id))
    .sort(sortAutoAddedOptional);
  // The ids are stored from `addedIds` and not from `kept`, so that a pair that is disabled at the
  // moment isn't forgotten. Once stored, the joined ids count as added, and the same pairs cause
  // no second dispatch.
  if (joining.length > 0)
    dispatch(updateAddedOptional([...addedIds, ...joining.map(({ id }) => Number(id))]));
  return [...kept, ...joining];
}

export const getHotPairs = (pairs: TradingPair[]) =>
  pairs.filter((pair) => isMarketEnabled(pair) && pair.tags?.some((tag) => isUpperCaseEqual(tag, 'HOT')));

/**
 * `filter` has already made a new array, so sorting in place leaves the memory alone.
 */
export const getPairsByMarket = (pairs: TradingPair[], marketName: string) =>
  pairs.filter((pair) => isMarketEnabled(pair) && isUpperCaseEqual(pair.market, marketName)).sort(sortMarket);

/** The lists of the market tab, named in the current language. */
export const getMarkets = () => [
  { id: 'watchlist', name: t('watchlist') },
  { id: 'market-cap', name: t('market_cap') },
  { id: 'defi', name: 'DeFi' },
];

interface PairsQuery {
  optionalAdded: PairId[];
  optionalRemoved?: PairId[];
  /**
   * An index into `getMarkets()`, as a number or numeric text; 0 is the watchlist.
   */
  marketIndex: number | string;
  /** 0 stands for all pairs. */
  filterIndex: number;
  sortType: SortMode;
}

/** The own venue stands first. */
const sortKeys = (one: string, other: string) =>
  Number(isUpperCaseEqual(other, 'QUANDREL')) - Number(isUpperCaseEqual(one, 'QUANDREL')) ||
  sortByLetter(one, other);

/**
 * First picks the candidates of the market, then derives the filter keys from them, and lastly
 * applies the chosen key and the sorting. The watchlist is filtered by venue, other markets by the
 * symbol of the quote token.
 */
export function getPairsAndOptionsByMarketFilterAndSort({
  optionalAdded,
  optionalRemoved,
  marketIndex,
  filterIndex,
  sortType,
}: PairsQuery): { filterOptions: string[]; pairs: TradingPair[] } {
  const isWatchlist = Number(marketIndex) === 0;
  const memory = getPairsFromMemory();
  // The watchlist is read with automatic adding, so this call may dispatch an action. Keep that in
  // mind before calling it while rendering.
  const candidates = isWatchlist
    ? getOptionalPairs(memory, optionalAdded, optionalRemoved, true)
    : getPairsByMarket(memory, getMarkets()[Number(marketIndex)]?.name ?? '');
  const keyOf = ({ market = '', quote }: TradingPair) => (isWatchlist ? market : quote.symbol.toUpperCase());

  const keys = [...new Set(candidates.map(keyOf))].sort(sortKeys);
  const options = isWatchlist ? keys : keys.map((key) => t('$name_$noun', { name: key, noun: t('pairs') }));
  // Option 0 is "all", so the keys begin at 1: with `['Quandrel', 'Alpha']` a `filterIndex` of 2
  // chooses 'Alpha'. The index of the closing "cancel" lies past the keys and leaves no pairs.
  const chosenKey = keys[filterIndex - 1];
  const kept =
    filterIndex === 0
      ? candidates
      : candidates.filter((pair) => chosenKey !== undefined && isUpperCaseEqual(keyOf(pair), chosenKey));
  return {
    filterOptions: [t('all'), ...options, t('cancel')],
    pairs: sortType === 'normal' ? kept : [...kept].sort(sortTypeFuncStack[sortType]),
  };
}

/**
 * Collects both tokens of each enabled 0x pair of the own venue. The contract address identifies a
 * token, so one that occurs in several pairs is listed once, as first met; ether is left out.
 */
export function getTradingEnabled0xTokens(): PairToken[] {
  const tokens = new Map<string, PairToken>();
  for (const pair of getPairsFromMemory()) {
    if (!isMarketEnabled(pair) || !isTradingEnabled(pair) || !isQuandrel(pair) || pair.protocol !== '0x')
      continue;
    for (const token of [pair.base, pair.quote]) {
      if (!isEther(token) && !tokens.has(token.contractAddress)) tokens.set(token.contractAddress, token);
    }
  }
  return [...tokens.values()].sort((one, other) => sortByLetter(one.symbol, other.symbol));
}

/** The same pair at other venues, where ether and wrapped ether count as one. */
export function getOtherMarketPairs({ id, base, quote }: TradingPair, chainId: ChainId): TradingPair[] {
  // Ether and its wrapped token match in both directions, which the symbols alone wouldn't show:
  // AAA/ETH finds AAA/WETH. Which contract counts as wrapped ether depends on the chain. The base
  // token gets no such treatment and has to match by symbol.
  const isSameQuote = (other: PairToken) =>
    isUpperCaseEqual(other.symbol, quote.symbol) ||
    (isWethToken(quote, chainId) && isEther(other)) ||
    (isEther(quote) && isWethToken(other, chainId));
  return getPairsFromMemory().filter(
    (pair) =>
      !isSamePairId(pair.id, id) &&
      isMarketEnabled(pair) &&
      isUpperCaseEqual(pair.base.symbol, base.symbol) &&
      isSameQuote(pair.quote),
  );
}
