import { type Numeric, toBN } from '@/base/math';
import type { AssetTokenRecord } from '@/store/models/types';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { FeePreview } from './FeePreview';
import { useFeeFormat } from './FeePreviewBase';
import { FeeSingle } from './FeeSingle';
import type { OnChangeFee, SubstrateSettingParams } from './types';

export interface FeePreviewSubstrateProps {
  /** The estimated fee; absent until it is known. */
  fee?: Numeric;
  tip?: Numeric;
  selectedAssetToken: AssetTokenRecord;
  onChangeFee: OnChangeFee;
}

/** The fee of Kusama and Polkadot, which a tip can raise. */
export function FeePreviewSubstrate({ fee, tip, selectedAssetToken, onChangeFee }: FeePreviewSubstrateProps) {
  const { format, mainAssetToken } = useFeeFormat(selectedAssetToken);
  const toFeeSetting = () => {
    const passProps: SubstrateSettingParams = { fee, tip, selectedAssetToken, mainAssetToken, onChangeFee };
    NavigationService.navigate({ screen: 'FeeSettingSubstrate', passProps });
  };
  const total = toBN(fee || 0).plus(toBN(tip || 0));
  return (
    <FeePreview isLoading={fee === undefined || fee === null || fee === ''} onPress={toFeeSetting}>
      <FeeSingle {...format({ gas: '1', feePerGas: total })} />
    </FeePreview>
  );
}
