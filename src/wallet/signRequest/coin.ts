import { isOmniToken } from '@/base/addresses/addresses';
import { DEFAULT_TOKEN_LIST } from '@/base/constants';
import { isolateText } from '@/base/text';
import type { AssetTokenRecord, NetworkRecord } from '@/store/models/types';
import type { PreviewParams, SignParams } from './signRequest';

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
    symbol: isolateText(nativeCurrency?.symbol || feeToken?.symbol || symbol),
    decimal: nativeCurrency?.decimals ?? feeToken?.decimal ?? decimal,
  };
}

/** What a transaction of the Bitcoin family pays with; a page can't name one coin and take another. */
export function getBitcoinSymbol(
  { chainType, protocol, extra }: SignParams,
  { contractAddress, symbol }: Pick<PreviewParams, 'contractAddress' | 'symbol'>,
): string | undefined {
  if (protocol !== 'OMNI') return DEFAULT_TOKEN_LIST[chainType as 'BITCOIN'].symbol;
  if (isOmniToken(contractAddress)) return symbol;
  return `OMNI #${(extra as { propertyId?: unknown } | undefined)?.propertyId}`;
}
