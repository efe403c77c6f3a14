import { memo } from 'react';
import { t } from '@/i18n/translate';
import { checkTokenRiskFromRiskInfo } from '@/store/tokens/risk';
import type { AssetRowProps } from './AssetRowFrame';
import { hasAmount, sumFrom } from './chainBalances';
import { DetailAssetRow } from './DetailAssetRow';

/** KSM or DOT of which a part is locked or reserved. */
export const SubstrateAssetRow = memo(function SubstrateAssetRow(props: AssetRowProps) {
  const { availableBalance, freeBalance, lockedBalance, reservedBalance, riskInfo } = props.assetToken;
  return (
    <DetailAssetRow
      {...props}
      total={sumFrom(freeBalance, reservedBalance)}
      isRisk={checkTokenRiskFromRiskInfo(riskInfo)}
      blocks={[
        { label: t('available'), amount: availableBalance },
        { label: t('locked_balance'), amount: lockedBalance },
        ...(hasAmount(reservedBalance) ? [{ label: t('reserved_balance'), amount: reservedBalance }] : []),
      ]}
    />
  );
});
