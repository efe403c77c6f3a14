import { fromDecimalToUnit } from '@/base/format/numbers';
import type { Numeric } from '@/base/math';
import { isERC20TokenTransfer } from '@/chains/ethereum/callData';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { getCoin } from '@/wallet/signRequest/coin';
import type { PreviewParams, SignParams } from '@/wallet/signRequest/signRequest';

/** The fields that are signed, which the shown ones of the same names can cover. */
export const getSigned = (preview: PreviewProps): Partial<SignParams> => preview.signParams ?? preview;

export const isTokenTransfer = ({ data, nonStandNFTInfo }: PreviewProps): boolean =>
  isERC20TokenTransfer(data, nonStandNFTInfo as PreviewParams['nonStandNFTInfo']);

/** The coins that an Ethereum transaction moves besides what it does with a token; nothing for none. */
export function getCoinPayment(preview: PreviewProps): string | undefined {
  const { symbol, decimal } = getCoin(preview);
  const amount = fromDecimalToUnit(getSigned(preview).value as Numeric, decimal);
  return amount.gt(0) ? `${amount.toFixed()} ${symbol}` : undefined;
}
