import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { t, tt } from '@/i18n/translate';
import { toHelpCenter } from '@/services/support/pages';
import type { AssetTokenRecord } from '@/store/models/types';
import { Image } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';

/** The names of the risk levels. */
export const RiskLabel = ['default', 'verify', 'warning', 'risk', 'highRisk'] as const;
export type RiskLabel = (typeof RiskLabel)[number];

export const RiskMessageTypes = { empty: '', info: 'info', warning: 'warning', error: 'error' } as const;

const RISK_ARTICLE = '360039457914';

const quiet = { ground: color.t9, text: color.t4 };
const looks: Record<RiskLabel, typeof quiet> = {
  default: quiet,
  verify: quiet,
  warning: { ground: '#FFF8E5', text: color.warningToken },
  risk: { ground: '#FDEFEF', text: color.alarm },
  highRisk: { ground: '#F7EAE7', text: '#B02B11' },
};

interface Props {
  assetToken: Pick<AssetTokenRecord, 'riskInfo'>;
  style?: StyleProp<ViewStyle>;
}

/** Tells what is wrong with a risky token. */
export function TokenRiskBanner({ assetToken, style }: Props) {
  const { riskLevel = 0, messageType, message } = assetToken.riskInfo ?? {};
  if (!messageType || messageType === RiskMessageTypes.info) return null;
  const label = RiskLabel[riskLevel] ?? 'default';
  const { ground, text } = looks[label];
  return (
    <PlatformTouchable
      underlayColor={ground}
      style={[styles.banner, { backgroundColor: ground }, style]}
      onPress={() => toHelpCenter('', RISK_ARTICLE)}
    >
      <Image source={icon[`${label}Token`]} style={styles.icon} />
      <View style={styles.texts}>
        <Text style={[styles.text, { color: text }]}>
          <Text style={styles.title}>{t(`risk_tips_title_with_${label}`)}</Text>
          {'：'}
          {tt(message)}
        </Text>
      </View>
      <Image source={icon.arrowRightGray} style={styles.arrow} />
    </PlatformTouchable>
  );
}

const styles = StyleSheet.create({
  banner: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 15, paddingVertical: 10 },
  icon: { width: 18, height: 18, marginRight: 8 },
  texts: { flex: 1, maxWidth: 290 },
  text: { fontSize: 13, lineHeight: 19 },
  title: { fontWeight: '500' },
  arrow: { width: 18, height: 18, marginLeft: 'auto' },
});
