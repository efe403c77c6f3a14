import { isOmniToken } from '@/base/addresses/addresses';
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { OMNI_ID } from '@/base/constants';
import { toSymbol } from '@/base/format/text';
import { genAssetTokenId } from '@/store/models/ids';
import type { AssetTokenRecord, NetworkRecord } from '@/store/models/types';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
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
    symbol: toSymbol(nativeCurrency?.symbol || feeToken?.symbol || symbol),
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

const BITCOIN_DECIMALS = 8;

/** Some tokens on Bitcoin can't be divided. The wallet knows the decimals of its own; a page's word doesn't count. */
export function getBitcoinDecimal(
  { chainType, protocol, extra }: SignParams,
  { chainId, from = '' }: Pick<SignParams, 'chainId'> & Pick<PreviewParams, 'from'>,
): number {
  if (protocol !== 'OMNI') return BITCOIN_DECIMALS;
  const { propertyId } = (extra ?? {}) as { propertyId?: unknown };
  const tokenAddress = `${OMNI_ID}_${propertyId}`;
  const id = genAssetTokenId({ chainType, chainId, walletAddress: from, tokenAddress });
  return selectAssetTokenById(id)?.decimal ?? BITCOIN_DECIMALS;
}
