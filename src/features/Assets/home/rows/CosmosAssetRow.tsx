import { memo } from 'react';
import { t } from '@/i18n/translate';
import type { AssetRowProps } from './AssetRowFrame';
import { getStaking, sumFrom } from './chainBalances';
import { DetailAssetRow } from './DetailAssetRow';

/** ATOM of which a part is staked. */
export const CosmosAssetRow = memo(function CosmosAssetRow(props: AssetRowProps) {
  const { balance } = props.assetToken;
  const { delegated, undelegating, rewards } = getStaking(props.assetToken);
  return (
    <DetailAssetRow
      {...props}
      total={sumFrom(balance, delegated, undelegating, rewards)}
      blocks={[
        { label: t('available'), amount: balance },
        { label: t('delegation'), amount: delegated.toFixed() },
        { label: t('reward'), amount: rewards.toFixed() },
        { label: t('undelegation'), amount: undelegating.toFixed() },
      ]}
    />
  );
});
