/*
 * Draws one token as a row, with its names and labels on the left and its balance and fiat value
 * on the right. The token comes through props, while the privacy mode comes from the store and
 * goes to both formatters. A press hands the whole token back to the parent.
 */
import { memo } from 'react';
import { Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { formatTokenBalance, formatTokenValue } from '@/base/format/tokens';
import { LogoRow } from '@/features/Common/LogoRow';
import { ContractLabel } from '@/features/Common/tokens/ContractLabel';
import { RiskTokenLabel } from '@/features/Common/tokens/RiskTokenLabel';
import { selectPrivacyMode } from '@/store/deviceSelectors';
import type { AssetTokenRecord } from '@/store/models/types';
import { checkTokenRiskFromRiskInfo } from '@/store/tokens/risk';
import { formatTokenLogo } from '@/ui/icon/logos';
import { color, StyleSheet } from '@/ui/style';

/**
 * The token list computes row positions from this number instead of measuring, so it must change
 * together with the height in `styles.row`.
 */
export const ROW_HEIGHT = StyleSheet.getScaledValue('height', 68);

interface Props {
  token: AssetTokenRecord;
  currencySymbol?: string;
  onPress: (token: AssetTokenRecord) => void;
}

/**
 * The memo compares props by identity, so the parent has to keep `token` and `onPress` the same
 * between renders to spare unchanged rows. A change of the privacy mode still gets through by the
 * selector.
 */
export const TokenRow = memo(function TokenRow({ token, currencySymbol, onPress }: Props) {
  const { symbol, balance, decimal, price, chainType } = token;
  const isPrivacyMode = useSelector(selectPrivacyMode);
  // Adds the label and also goes to `formatTokenValue`, which leaves out the fiat value of a risky
  // token; the balance doesn't depend on it.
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
        <ContractLabel {...token} />
        {isRisk && <RiskTokenLabel riskLevel={token.riskInfo?.riskLevel} />}
      </View>
      <View style={styles.amounts}>
        <Text numberOfLines={1} style={styles.balance}>
          {formatTokenBalance({ balance, decimal, chainType, isPrivacyMode })}
        </Text>
        <Text numberOfLines={1} style={styles.value}>
          {formatTokenValue({ balance, decimal, price, fiatSymbol: currencySymbol, isPrivacyMode, isRisk })}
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
  value: { fontSize: 13, lineHeight: 18, color: color.t4 },
});
