import { useSelector } from 'react-redux';
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import type { ChainType } from '@/base/chainTypes';
import { formatFee } from '@/base/format/fees';
import type { Numeric } from '@/base/math';
import { selectCurrencyWithUnit } from '@/store/deviceSelectors';
import type { AssetTokenRecord } from '@/store/models/types';

/** Formats fees in the coin that pays them and in the user's currency. */
export function useFeeTexts(mainAssetToken: AssetTokenRecord | null | undefined, chainType: ChainType) {
  const fiatSymbol = useSelector(selectCurrencyWithUnit).symbol;
  const { symbol, decimal } =
    mainAssetToken ?? DEFAULT_TOKEN_LIST[chainType as keyof typeof DEFAULT_TOKEN_LIST];
  return (factors: { gas: Numeric; feePerGas: Numeric }) =>
    formatFee({ ...factors, symbol, decimal, price: mainAssetToken?.price, fiatSymbol });
}
