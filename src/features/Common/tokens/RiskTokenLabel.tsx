import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { t } from '@/i18n/translate';
import { color, StyleSheet } from '@/ui/style';
import { RiskLabel } from './TokenRiskBanner';

const COLORS: Partial<Record<RiskLabel, string>> = {
  warning: color.warningToken,
  risk: color.riskToken,
  highRisk: color.highRiskToken,
};

interface Props {
  riskLevel?: number;
  style?: StyleProp<ViewStyle>;
}

export function RiskTokenLabel({ riskLevel = 2, style }: Props) {
  const label = RiskLabel[riskLevel] ?? 'default';
  const ownColor = COLORS[label];
  return (
    <View style={[styles.pill, ownColor !== undefined && { borderColor: ownColor }, style]}>
      <Text numberOfLines={1} style={[styles.text, ownColor !== undefined && { color: ownColor }]}>
        {t(`risk_token_label_with_${label}`)}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  pill: {
    maxWidth: 76,
    alignSelf: 'flex-start',
    paddingHorizontal: 5,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: color.t6,
  },
  text: { fontSize: 11, lineHeight: 15, color: color.t4 },
});
