import { memo } from 'react';
import { Text, View } from 'react-native';
import type { AssetTokenRecord } from '@/app/models/types';
import { formatTokenBalance, formatTokenValue } from '@/chains/format/formatHub';
import { RiskTokenLabel } from '@/components/Assets/home/rows/RiskTokenLabel';
import { CacheImage } from '@/components/Common/CacheImage';
import { PlatformTouchable } from '@/components/Common/PlatformTouchable';
import { color, icon, StyleSheet, size } from '@/libs/eui/style';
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
    <PlatformTouchable
      testID="tokenRow"
      underlayColor={color.highlightColor}
      style={styles.row}
      onPress={() => onPress(token)}
    >
      <CacheImage
        source={formatTokenLogo(token)}
        defaultSource={icon.tokenPlaceholder}
        style={styles.logo}
        containerStyle={styles.logoBox}
      />
      <View style={styles.texts}>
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
      </View>
    </PlatformTouchable>
  );
});

const styles = StyleSheet.create({
  row: { height: 68, flexDirection: 'row', alignItems: 'center', paddingLeft: 15 },
  logo: { width: 40, height: 40, borderRadius: 20 },
  logoBox: { width: 40, height: 40, marginRight: 12 },
  texts: {
    flex: 1,
    height: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    paddingRight: 15,
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
  },
  name: { flexShrink: 1, gap: 3 },
  symbol: { fontSize: 17, lineHeight: 23, color: color.t2 },
  amounts: { flexGrow: 1, flexShrink: 1, minWidth: '45%', alignItems: 'flex-end', paddingLeft: 12 },
  balance: { fontSize: 17, lineHeight: 23, color: color.t2 },
  value: { fontSize: 13, lineHeight: 18, color: color.t5 },
});
