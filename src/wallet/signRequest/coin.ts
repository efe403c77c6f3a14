import { isOmniToken } from '@/base/addresses/addresses';
import { DEFAULT_TOKEN_LIST } from '@/base/constants';
import { fromDecimalToUnit } from '@/base/format/numbers';
import type { Numeric } from '@/base/math';
import { isolateText } from '@/base/text';
import { isERC20TokenTransfer } from '@/chains/ethereum/callData';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import type { PreviewParams, SignParams } from './signRequest';

/** The fields that are signed, which the shown ones of the same names can cover. */
export const getSigned = (preview: PreviewProps): Partial<SignParams> => preview.signParams ?? preview;

/** The coin of an Ethereum network, in which its fees are paid too. */
export function getCoin({ currentNetwork, feeToken }: Pick<PreviewProps, 'currentNetwork' | 'feeToken'>): {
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

export const isTokenTransfer = ({ data, nonStandNFTInfo }: PreviewProps): boolean =>
  isERC20TokenTransfer(data, nonStandNFTInfo as PreviewParams['nonStandNFTInfo']);

/** The coins that an Ethereum transaction moves besides what it does with a token; nothing for none. */
export function getCoinPayment(preview: PreviewProps): string | undefined {
  const { symbol, decimal } = getCoin(preview);
  const amount = fromDecimalToUnit(getSigned(preview).value as Numeric, decimal);
  return amount.gt(0) ? `${amount.toFixed()} ${symbol}` : undefined;
}
