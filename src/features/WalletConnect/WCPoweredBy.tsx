import { Pressable, Text } from 'react-native';
import { WALLET_CONNECT_SITE } from '@/base/buildConfig';
import { t } from '@/i18n/translate';
import { toPostView } from '@/services/support/pages';
import { color, Image, icon, StyleSheet } from '@/ui';

/** Leads to the site of the protocol. */
export const WCPoweredBy = ({ version }: { version: string }) => (
  <Pressable
    accessibilityRole="link"
    onPress={() => toPostView(WALLET_CONNECT_SITE, 'Wallet Connect')}
    style={({ pressed }) => [styles.row, pressed && styles.pressed]}
  >
    <Text style={styles.text}>{t('wallet_connect_power_by_version', { version })}</Text>
    <Image source={icon.shevron} style={styles.arrow} />
  </Pressable>
);

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    minHeight: 48,
    paddingHorizontal: 15,
    borderRadius: 8,
    backgroundColor: color.white,
  },
  pressed: { opacity: 0.6 },
  text: { flexShrink: 1, color: color.t4, fontSize: 14, lineHeight: 20 },
  arrow: { width: 16, height: 16 },
});
