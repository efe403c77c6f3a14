import { ADDRESS_TRON } from '@/base/constants';
import { isTronAddress } from './addresses';

export const AssetType = { TRX: 0, TRC10: 1, TRC20: 2 } as const;
export type AssetType = (typeof AssetType)[keyof typeof AssetType];

/** The kind of a token by its address: TRC-10 tokens have a number, TRC-20 ones a contract. */
export function getAssetType(tokenAddress: string): AssetType | undefined {
  if (tokenAddress === ADDRESS_TRON) return AssetType.TRX;
  if (/^\d{7,}$/.test(tokenAddress)) return AssetType.TRC10;
  return isTronAddress(tokenAddress) ? AssetType.TRC20 : undefined;
}
