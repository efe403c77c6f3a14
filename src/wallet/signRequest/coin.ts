import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { toSymbol } from '@/base/format/text';
import type { AssetTokenRecord, NetworkRecord } from '@/store/models/types';

interface CoinSource {
  currentNetwork?: Partial<NetworkRecord> | null;
  feeToken?: Partial<AssetTokenRecord> | null;
}

/** The coin of an Ethereum network, in which its fees are paid too. */
export function getCoin({ currentNetwork, feeToken }: CoinSource): {
  symbol: string;
  decimal: number;
} {
  const { nativeCurrency } = currentNetwork ?? {};
  const { symbol, decimal } = DEFAULT_TOKEN_LIST.ETHEREUM;
  return {
    symbol: toSymbol(nativeCurrency?.symbol || feeToken?.symbol || symbol),
    decimal: nativeCurrency?.decimals ?? feeToken?.decimal ?? decimal,
  };
}
