/*
 * Draws the foot of the trading card: a label, an optional link set by the store's config, and a
 * picture that reaches the card's edges. Pressing the link records the click and then opens the
 * address in the DappView screen.
 */
import { Pressable, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { t, tt } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { selectQuandrelUrlConfig } from '@/services/exchange/quandrelStore';
import { Image } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet } from '@/ui/style';
import { getTrader } from './trader';

/** The exchange's own corner, with a way to what it wants to show. */
export function BottomArea() {
  const { entryI18n, entryUrl } = useSelector(selectQuandrelUrlConfig);
  // Without a name in the config the title is empty, and the link is left out just as it is
  // without an address.
  const title = entryI18n ? tt(entryI18n) : '';
  const open = (url: string) => {
    // Read on press, not on render, so the event carries the network in use at that moment.
    const { caip2 } = getTrader().currentNetwork;
    track('quandrel_iex_banner', { actionType: 'click', caip2, title, url });
    NavigationService.push({ screen: 'DappView', passProps: { url } });
  };
  return (
    <View style={styles.area}>
      <View style={styles.line}>
        <Text style={styles.label}>{t('flash_trade')}</Text>
        {title && entryUrl ? (
          <Pressable accessibilityRole="link" hitSlop={8} onPress={() => open(entryUrl)} style={styles.link}>
            <Image source={icon.quandrelBottomEntry} style={styles.sign} />
            <Text numberOfLines={1} style={styles.linkText}>
              {title}
            </Text>
            <Image source={icon.quandrelBottomArrow} style={styles.arrow} />
          </Pressable>
        ) : null}
      </View>
      <View style={styles.ground}>
        <Image source={icon.quandrelBottomArea} style={styles.picture} />
      </View>
    </View>
  );
}

/**
 * The margin of -15 undoes the card's side padding of 15, and the radius of 16 repeats the card's;
 * change them together. The picture's 351 plus the card's two margins of 12 makes 375.
 */
const styles = StyleSheet.create({
  area: { marginTop: 16 },
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 12 },
  label: { color: color.t4, fontSize: 12 },
  link: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: 4 },
  linkText: { flexShrink: 1, color: color.main, fontSize: 12 },
  sign: { width: 16, height: 16 },
  arrow: { width: 12, height: 12 },
  // To the edges of the card.
  ground: {
    marginTop: 6,
    marginHorizontal: -15,
    borderBottomLeftRadius: 16,
    borderBottomRightRadius: 16,
    overflow: 'hidden',
  },
  picture: { width: 351, height: 56 },
});
