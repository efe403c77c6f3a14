import { formatTokenBalance, formatTokenValue } from '@/base/format/tokens';
import { RiskTokenLabel } from '@/features/Common/tokens/RiskTokenLabel';
import { checkTokenRiskFromRiskInfo } from '@/store/tokens/risk';
import { AssetRowFrame, type AssetRowProps } from './AssetRowFrame';

/** A token whose whole balance can be spent. */
export function AssetRow({ assetToken, currencySymbol, privacyMode, onPress }: AssetRowProps) {
  const { balance, decimal, price, chainType, riskInfo } = assetToken;
  const isRisk = checkTokenRiskFromRiskInfo(riskInfo);
  return (
    <AssetRowFrame
      assetToken={assetToken}
      balance={formatTokenBalance({ balance, decimal, chainType, isPrivacyMode: privacyMode })}
      fiatValue={formatTokenValue({
        balance,
        decimal,
        price,
        fiatSymbol: currencySymbol,
        isPrivacyMode: privacyMode,
        isRisk,
      })}
      label={isRisk && <RiskTokenLabel riskLevel={riskInfo?.riskLevel} />}
      onPress={onPress}
    />
  );
}
