import type { Amount, AssetTokenRecord } from '@/store/models/types';
import { FeePreview } from './FeePreview';
import { useFeeFormat } from './FeePreviewBase';
import { FeeSingle } from './FeeSingle';

export interface FeePreviewTezosProps {
  /** "0" until it is known. */
  fee: Amount;
  selectedAssetToken: AssetTokenRecord;
}

/** The fee of Tezos, which the user can't change. */
export function FeePreviewTezos({ fee, selectedAssetToken }: FeePreviewTezosProps) {
  const { format } = useFeeFormat(selectedAssetToken);
  return (
    <FeePreview isLoading={fee === '0'}>
      <FeeSingle {...format({ gas: '1', feePerGas: fee })} editable={false} />
    </FeePreview>
  );
}
