import { type ChainType, isEthereum } from '@/base/chainTypes';
import { DEFAULT_TOKEN_LIST, type NativeToken } from '@/base/constants';
import type { AssetTokenRecord } from '@/store/models/types';

const coins: Partial<Record<ChainType, NativeToken>> = DEFAULT_TOKEN_LIST;

/** The decimals of a chain's own coin, which no list can change; nothing for other tokens. */
export function getCoinDecimal({
  chainType,
  address,
}: Pick<AssetTokenRecord, 'chainType' | 'address'>): number | undefined {
  const coin = coins[isEthereum(chainType) ? 'ETHEREUM' : chainType];
  return coin?.address === address ? coin.decimal : undefined;
}

/** Of a token that is listed again: it keeps its decimals until its contract has named others. */
export const getKeptDecimals = (
  token: AssetTokenRecord,
  stored: AssetTokenRecord | undefined,
): Pick<AssetTokenRecord, 'decimal' | 'isDecimalConfirmed'> => ({
  decimal: getCoinDecimal(token) ?? stored?.decimal ?? token.decimal,
  ...(stored?.isDecimalConfirmed && { isDecimalConfirmed: true }),
});
