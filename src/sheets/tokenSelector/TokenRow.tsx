import { memo } from 'react';
import { Text, View } from 'react-native';
import type { AssetTokenRecord } from '@/app/models/types';
import { formatTokenBalance, formatTokenValue } from '@/chains/format/formatHub';
import { RiskTokenLabel } from '@/components/Assets/home/rows/RiskTokenLabel';
import { LogoRow } from '@/components/Common/LogoRow';
import { color, StyleSheet } from '@/libs/eui/style';
import { checkTokenRiskFromRiskInfo, formatTokenLogo, type RiskInfo } from '@/wallet/tokens/tokenSelectors';

export const ROW_HEIGHT = StyleSheet.getScaledValue('height', 68);

interface Props {
  token: AssetTokenRecord;
  currencySymbol?: string;
  onPress: (token: AssetTokenRecord) => void;
}

export const TokenRow = memo(function TokenRow({ token, currencySymbol, onPress }: Props) {
  const { symbol, balance, decimal, price, chainType } = token;
  const isRisk = checkTokenRiskFromRiskInfo(token.riskInfo);
  return (
    <LogoRow
      testID="tokenRow"
      logo={formatTokenLogo(token)}
      style={styles.row}
      onPress={() => onPress(token)}
    >
      <View style={styles.name}>
        <Text numberOfLines={1} style={styles.symbol}>
          {symbol}
        </Text>
        {isRisk && <RiskTokenLabel riskLevel={(token.riskInfo as RiskInfo).riskLevel} />}
      </View>
      <View style={styles.amounts}>
        <Text numberOfLines={1} style={styles.balance}>
          {formatTokenBalance({ balance, decimal, chainType })}
        </Text>
        <Text numberOfLines={1} style={styles.value}>
          {formatTokenValue({ balance, decimal, price, fiatSymbol: currencySymbol, isRisk })}
        </Text>
      </View>
    </LogoRow>
  );
});

const styles = StyleSheet.create({
  row: { height: 68 },
  name: { flexShrink: 1, gap: 3 },
  symbol: { fontSize: 17, lineHeight: 23, color: color.t2 },
  amounts: { flexGrow: 1, flexShrink: 1, minWidth: '45%', alignItems: 'flex-end', paddingLeft: 12 },
  balance: { fontSize: 17, lineHeight: 23, color: color.t2 },
  value: { fontSize: 13, lineHeight: 18, color: color.t5 },
});
