import { Pressable, Text, View } from 'react-native';
import { TORVI_SHOP_URL } from '@/base/buildConfig';
import { t } from '@/i18n/translate';
import { getEnvConfig } from '@/services/http/hosts';
import { toDappView } from '@/services/support/pages';
import { selectLocale } from '@/store/deviceSelectors';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet, size } from '@/ui/style';

function toHardware(): void {
  const site = getEnvConfig().TORVI_URL;
  const isChinese = selectLocale().includes('zh');
  const url = isChinese ? TORVI_SHOP_URL || `${site}/shop/zh-cn` : `${site}?utm_source=cold_wallet`;
  toDappView(url, 'Torvi');
}

/** Recommends the hardware wallet, and leads to where it can be had. */
export const HardwareWalletCard = () => (
  <View style={styles.block}>
    <Text style={styles.text}>
      <Text style={styles.heading}>{t('recommend')}</Text>
      {`  ${t('hardware_wallet_recommended_for_large_money')}`}
    </Text>
    <Pressable
      accessibilityRole="link"
      testID="toHardware"
      onPress={toHardware}
      style={({ pressed }) => [styles.card, pressed && styles.pressed]}
    >
      <Image source={icon.walletTorviNormal} style={styles.picture} />
      <Text style={styles.title}>{t('torvi_hardware_wallet')}</Text>
      <Image source={icon.forward} style={size.iconMini} />
    </Pressable>
  </View>
);

const styles = StyleSheet.create({
  block: { marginTop: 32 },
  text: { paddingHorizontal: 10, color: color.t4, fontSize: 13, lineHeight: 19 },
  heading: { color: color.t2, fontWeight: '500' },
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 64,
    marginTop: 12,
    paddingHorizontal: 16,
    borderWidth: size.pixel,
    borderColor: color.t7,
    borderRadius: 8,
    backgroundColor: color.white,
  },
  pressed: { opacity: 0.6 },
  picture: { width: 32, height: 32 },
  title: { flex: 1, marginHorizontal: 12, color: color.t2, fontSize: 15 },
});
