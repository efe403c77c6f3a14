import { parseCaip2FromVelmora } from '@/base/caip2';
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { findByChain } from '@/base/chainTypes';
import { textOverflow } from '@/base/format/text';
import type { AssetTokenRecord } from '@/store/models/types';
import { getBuiltInSymbol } from '@/store/networks/builtIn';

/** The decimals of a chain's own coin, which no list can change; nothing for other tokens. */
export function getCoinDecimal({
  chainType,
  address,
}: Pick<AssetTokenRecord, 'chainType' | 'address'>): number | undefined {
  const coin = findByChain(DEFAULT_TOKEN_LIST, chainType);
  return coin?.address === address ? coin.decimal : undefined;
}

/** What the coin of one of the app's own networks is called, which no list can change; nothing for others. */
export const getCoinSymbol = ({
  chainType,
  chainId,
  address,
}: Pick<AssetTokenRecord, 'chainType' | 'chainId' | 'address'>): string | undefined =>
  findByChain(DEFAULT_TOKEN_LIST, chainType)?.address === address
    ? getBuiltInSymbol(parseCaip2FromVelmora({ chainType, chainId }))
    : undefined;

const MAX_SYMBOL_LENGTH = 20;

/** As the wallet's records have it; lists name none where the contract has none. */
export const cutSymbol = (symbol: string | null | undefined): string =>
  symbol ? textOverflow(symbol, MAX_SYMBOL_LENGTH) : '';

/** The mode of a token that no list has told the wallet of. */
export const ADDED_BY_HAND = 'USER';

/** Of a token that is listed again: it keeps its decimals until its contract has named others. */
export const getKeptDecimals = (
  token: AssetTokenRecord,
  stored: AssetTokenRecord | undefined,
): Pick<AssetTokenRecord, 'decimal' | 'isDecimalConfirmed' | 'mode'> => ({
  decimal: getCoinDecimal(token) ?? stored?.decimal ?? token.decimal,
  ...(stored?.isDecimalConfirmed && { isDecimalConfirmed: true }),
  // Adding it by hand as well makes a list's decimals no safer.
  ...(stored && token.mode === ADDED_BY_HAND && { mode: stored.mode }),
});

/** Of a token that is listed again: it keeps its names until its contract has said the new one. */
export const getKeptNames = (
  token: AssetTokenRecord,
  stored: AssetTokenRecord | undefined,
): Pick<AssetTokenRecord, 'symbol' | 'name' | 'isMisnamed'> => ({
  symbol: getCoinSymbol(token) ?? (stored?.symbol || cutSymbol(token.symbol)),
  name: stored?.name || token.name,
  ...(stored?.isMisnamed && { isMisnamed: true }),
});
