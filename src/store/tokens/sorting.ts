import { fromDecimalToUnit } from '@/base/format/numbers';
import type { SourceToken } from '@/store/tokens/types';

export const SortType = { DEFAULT: 'default', VALUE: 'value', NAME: 'name', MANUAL: 'manual' } as const;
export type SortType = (typeof SortType)[keyof typeof SortType];

export const toAddressKey = (address: string | null | undefined) => (address ?? '').toLowerCase();

type Priced = Pick<SourceToken, 'balance' | 'decimal' | 'price'>;

/** What the balance is worth, for comparing alone; 0 without a price. */
export const calcPrice = ({ balance, decimal, price }: Priced): number =>
  fromDecimalToUnit(balance, decimal)
    .times(price || 0)
    .toNumber() || 0;

/** A sorted copy that works out each token's rank once; equal ranks keep their order. */
function sortBy<Token, Rank extends number | string>(
  tokens: Token[],
  rankOf: (token: Token) => Rank,
  isDescending = false,
): Token[] {
  const direction = isDescending ? -1 : 1;
  return tokens
    .map((token) => ({ token, rank: rankOf(token) }))
    .sort((one, other) => {
      if (one.rank === other.rank) return 0;
      return one.rank < other.rank ? -direction : direction;
    })
    .map(({ token }) => token);
}

const getScore = ({ verified, logo }: Pick<SourceToken, 'verified' | 'logo'>) =>
  (verified ? 100 : 0) + (typeof logo === 'string' && logo.startsWith('https') ? 10 : 0);

/** Sorts in place: verified tokens first, then those with a logo. */
export const sortTokens = <Token extends Pick<SourceToken, 'verified' | 'logo'>>(tokens: Token[]): Token[] =>
  tokens.sort((one, other) => getScore(other) - getScore(one));

const getRiskRank = ({ riskInfo }: SourceToken) => riskInfo?.riskLevel ?? Number.POSITIVE_INFINITY;

function sortLikeSource<Token extends SourceToken>(tokens: Token[], sourceData: SourceToken[]): Token[] {
  const places = new Map(sourceData.map(({ address }, place) => [toAddressKey(address), place]));
  const placeOf = ({ address }: Token) => places.get(toAddressKey(address)) ?? -1;
  const listed = tokens.filter((token) => placeOf(token) >= 0);
  const others = tokens.filter((token) => placeOf(token) < 0);
  return [...sortBy(listed, placeOf), ...sortTokens(others)];
}

function sortManually<Token extends SourceToken>(tokens: Token[], sequence: readonly unknown[]): Token[] {
  const places = new Map(sequence.map((id, place) => [id, place]));
  return sortBy(tokens, ({ id }) => places.get(id) ?? Number.POSITIVE_INFINITY);
}

/** Orders a wallet's token list; the chain's own coins lead unless the user has arranged the list. */
export function sortTokensBy<Token extends SourceToken>(
  sortType: string | null | undefined,
  tokens: Token[],
  sourceData: SourceToken[],
  tokenSequence: readonly unknown[],
  isEthereumMainnetOrGoerli: boolean,
): Token[] {
  if (sortType === SortType.MANUAL) return sortManually(tokens, tokenSequence);
  const main = tokens.filter(({ isMain }) => isMain);
  const others = tokens.filter(({ isMain }) => !isMain);
  switch (sortType) {
    case SortType.DEFAULT:
      return [
        ...main,
        ...(isEthereumMainnetOrGoerli ? sortBy(others, getRiskRank) : sortLikeSource(others, sourceData)),
      ];
    case SortType.VALUE:
      return [...main, ...sortBy(others, calcPrice, true)];
    case SortType.NAME:
      return [...main, ...sortBy(others, ({ symbol }) => (symbol ?? '').toLowerCase())];
    default:
      return tokens;
  }
}
