/*
 * Reads and writes the zkSync records of the local store. Token lists are kept per account, under
 * the key that getCacheKey builds from wallet address and chain, while logos and prices lie in
 * maps of their own, keyed by lower-case token address. The token selector joins the three on
 * reading and returns a sorted copy. Its accountKey must therefore equal the key under which
 * updateZksyncTokens stored the list.
 */
import { ADDRESS_ETH } from '@/base/constants';
import { fromDecimalToUnit } from '@/base/format/numbers';
import { toBN } from '@/base/math';
import {
  type ZksyncPendingTx,
  type ZksyncToken,
  zksyncEnabledState,
  zksyncPendingTxsState,
  zksyncTokenLogoMapState,
  zksyncTokenPriceMapState,
  zksyncTokensState,
} from '@/store/localData/featureRecords';
import { newSelector } from '@/store/selectors';
import type { RootState } from '@/store/state';
import { getCacheKey } from './zkConfig';

/**
 * A missing balance counts as 0, so such a token still takes part in the sort.
 */
const getUnits = ({ balance, decimal }: ZksyncToken) => fromDecimalToUnit(balance || 0, decimal);

/**
 * Compares by character code, not by locale, so "Z" comes before "a"; equal texts give 0.
 */
const compareTexts = (one: string, other: string) => Number(one > other) - Number(one < other);

/** Ether first, then by value, by balance and by symbol. Sorts the list itself. */
export const tokenDefaultSortFn = <Token extends ZksyncToken>(tokens: Token[]): Token[] =>
  tokens.sort((one, other) => {
    // Each comparison puts the other token first, which makes larger amounts come first, and a 0
    // passes the decision to the next one. For example, 2 units at price 3 (value 6) stand before
    // 5 units at price 1 (value 5). A token without a price has value 0.
    const [units, otherUnits] = [getUnits(one), getUnits(other)];
    return (
      Number(other.address === ADDRESS_ETH) - Number(one.address === ADDRESS_ETH) ||
      otherUnits.times(toBN(other.price || 0)).comparedTo(units.times(toBN(one.price || 0))) ||
      otherUnits.comparedTo(units) ||
      compareTexts(one.symbol, other.symbol)
    );
  });

/**
 * Newest first: timestamps 5 and 9 give 4, which puts the 9 in front.
 */
export const sortTxByTime = (one: { timestamp: number }, other: { timestamp: number }): number =>
  other.timestamp - one.timestamp;

export const selectZksyncEnabled = newSelector(
  (state: RootState) => zksyncEnabledState.get(state),
  (isEnabled) => isEnabled,
);

/**
 * The map step builds a new array, so the in-place sort leaves the stored list alone. An account
 * without a list gives an empty one. Logo and price come from the maps even when these have no
 * entry, which replaces the token's own values with undefined.
 */
export const selectZksyncTokens = newSelector(
  (state: RootState, accountKey: string) => zksyncTokensState.get(state)[accountKey],
  (state: RootState) => zksyncTokenLogoMapState.get(state),
  (state: RootState) => zksyncTokenPriceMapState.get(state),
  (tokens = [], logos, prices): ZksyncToken[] =>
    tokenDefaultSortFn(
      tokens.map((token) => ({
        ...token,
        logo: logos[token.address.toLowerCase()],
        price: prices[token.address.toLowerCase()],
      })),
    ),
);

export const selectZksyncTokenPrice = newSelector(
  (state: RootState, address: string) => zksyncTokenPriceMapState.get(state)[address.toLowerCase()],
  (price) => price,
);

export const selectZksyncPendingTx = newSelector(
  (state: RootState) => zksyncPendingTxsState.get(state),
  (txs) => txs,
);

export const updateZksyncEnabled = (isEnabled: boolean) => zksyncEnabledState.set(isEnabled);

interface TokenUpdate {
  walletAddress: string;
  chainId: number | string;
  tokens: ZksyncToken[];
}

/**
 * Replaces the list of one account and keeps those of the others.
 */
export const updateZksyncTokens = ({ walletAddress, chainId, tokens }: TokenUpdate) =>
  zksyncTokensState.set((current) => ({ ...current, [getCacheKey(walletAddress, chainId)]: tokens }));

export const updateZksyncTokenLogoMap = (logos: Record<string, string>) => zksyncTokenLogoMapState.set(logos);

/**
 * Keys must be lower-case addresses, as the selectors look them up that way.
 */
export const updateZksyncTokenPriceMap = (prices: Record<string, string | number>) =>
  zksyncTokenPriceMapState.set(prices);

export const addZksyncPendingTx = (tx: ZksyncPendingTx) =>
  zksyncPendingTxsState.set((current) => [tx, ...current]);

/**
 * Takes out each entry with this id; an unknown id changes nothing in the content.
 */
export const removeZksyncPendingTx = (id: string) =>
  zksyncPendingTxsState.set((current) => current.filter((tx) => tx.id !== id));
