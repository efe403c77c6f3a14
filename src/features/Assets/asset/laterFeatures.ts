import type { AssetTokenRecord } from '@/store/models/types';

// Stands in for the exchange, which the app doesn't have yet: until then no token can be traded.

export interface OtcConfig {
  urls?: { language: string; url: string }[];
  tokens?: Pick<AssetTokenRecord, 'chainType' | 'symbol' | 'address'>[];
}

export interface QuandrelToken {
  address: string;
  symbol: string;
  xChainType?: string;
}

const NO_CONFIG: OtcConfig = {};

export const selectOtcConfig = (): OtcConfig => NO_CONFIG;
export const needDisplayAssetQuandrelEntry = (_token: AssetTokenRecord): boolean => false;
export const needDisplayAssetOtcEntry = (_token: AssetTokenRecord): boolean => false;
export const getQuandrelTokenByAssetToken = (_token: AssetTokenRecord): QuandrelToken | null => null;
export const getInitialMakerTakerToken = (
  _address?: string,
): { makerToken?: QuandrelToken; takerToken?: QuandrelToken } | undefined => undefined;
