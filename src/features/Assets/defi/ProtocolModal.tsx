/*
 * Draws a sheet for one protocol, taken from the params of the route: logo, name, link and total
 * stay in place while the positions scroll beneath them. groupItems turns the flat list of
 * positions into titled groups, and each goes to a ProtocolItemGroup together with the currency
 * symbol read here. The foot lies over the end of the list, so its height and the list's bottom
 * padding are reckoned from the same figures.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSelector } from 'react-redux';
import { formatValuePrecision } from '@/base/format/numbers';
import { ellipsisUrl } from '@/base/url';
import { CacheImage } from '@/features/Common/CacheImage';
import { toDappView } from '@/services/support/pages';
import { selectCurrencyWithUnit } from '@/store/deviceSelectors';
import { Image } from '@/ui';
import { formatLogo } from '@/ui/icon/logos';
import { withModal } from '@/ui/modal/withModal';
import { color, icon, StyleSheet } from '@/ui/style';
import { ProtocolItemGroup } from './ProtocolItemGroup';
import { groupItems, type Protocol } from './protocol';

interface Props {
  route: { params: { item: Protocol } };
}

function Content({ route }: Props) {
  // Without a site_url the link is disabled and shows no text, so String(site_url) never opens a
  // page called "undefined". Missing items leave the list empty, as groupItems accepts undefined.
  const { protocol, logo_url, site_url, total_value, items } = route.params.item;
  const { top, bottom } = useSafeAreaInsets();
  // The dollar sign serves when the store has no symbol. The groups get the same one, so the rows
  // agree with the total.
  const currencySymbol = useSelector(selectCurrencyWithUnit).symbol ?? '$';
  return (
    <View style={[styles.page, { paddingTop: top }]}>
      <View style={styles.dragBar} />
      <CacheImage
        source={formatLogo(logo_url)}
        defaultSource={icon.dappIcon}
        containerStyle={styles.logoBox}
        style={styles.logo}
      />
      <Text accessibilityRole="header" numberOfLines={2} style={styles.name}>
        {protocol}
      </Text>
      <View style={styles.line}>
        <Pressable
          accessibilityRole="link"
          disabled={!site_url}
          hitSlop={10}
          onPress={() => toDappView(String(site_url), protocol)}
          style={styles.site}
        >
          <Text numberOfLines={1} style={styles.siteText}>
            {site_url ? ellipsisUrl(site_url) : ''}
          </Text>
        </Pressable>
        <Text style={styles.total}>{`${currencySymbol}${formatValuePrecision(total_value)}`}</Text>
      </View>
      <ScrollView contentContainerStyle={{ paddingBottom: bottom + FOOT }}>
        {groupItems(items).map(([title, group]) => (
          <ProtocolItemGroup key={title} title={title} group={group} currencySymbol={currencySymbol} />
        ))}
      </ScrollView>
      <LinearGradient
        colors={['rgba(255,255,255,0)', color.white]}
        style={[styles.foot, { height: bottom + FOOT }]}
      >
        <Image source={icon.poweredByDebank} style={styles.source} />
      </LinearGradient>
    </View>
  );
}

/** What the wallet holds in one DeFi protocol. */
export const ProtocolModal = withModal(Content);

/**
 * Used in the inline styles of Content, outside the sheet below. If it scales to 60 and the bottom
 * inset is 34, padding and foot are both 94 high, so the last row can be scrolled clear of the
 * foot.
 */
const FOOT = StyleSheet.getScaledValue('height', 60);

/**
 * The foot lets touches through to the rows under its gradient. The site may shrink, so a long
 * address is cut before it pushes the total out of the line.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  dragBar: {
    width: 36,
    height: 4,
    alignSelf: 'center',
    marginTop: 10,
    marginBottom: 20,
    borderRadius: 2,
    backgroundColor: color.t6,
  },
  logoBox: { alignSelf: 'center' },
  logo: { width: 46, height: 46, borderRadius: 23 },
  name: {
    marginTop: 10,
    marginHorizontal: 15,
    color: color.t2,
    fontSize: 18,
    lineHeight: 25,
    fontWeight: '500',
    textAlign: 'center',
  },
  line: { flexDirection: 'row', justifyContent: 'space-between', marginTop: 16, paddingHorizontal: 15 },
  site: { flexShrink: 1, marginRight: 15 },
  siteText: { color: color.main, fontSize: 14, lineHeight: 20 },
  total: { color: color.t2, fontSize: 15, lineHeight: 20, fontWeight: '500' },
  foot: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    alignItems: 'center',
    paddingTop: 28,
    pointerEvents: 'none',
  },
  source: { width: 105, height: 15 },
});
