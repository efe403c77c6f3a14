import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { findByChain } from '@/base/chainTypes';
import type { AssetTokenRecord } from '@/store/models/types';

/** The decimals of a chain's own coin, which no list can change; nothing for other tokens. */
export function getCoinDecimal({
  chainType,
  address,
}: Pick<AssetTokenRecord, 'chainType' | 'address'>): number | undefined {
  const coin = findByChain(DEFAULT_TOKEN_LIST, chainType);
  return coin?.address === address ? coin.decimal : undefined;
}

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
