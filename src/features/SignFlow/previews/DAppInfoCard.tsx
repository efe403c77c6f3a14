import { Text, View } from 'react-native';
import { shortenAddress } from '@/base/url';
import { Image, type ImageSource } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';

interface Props {
  /** The address of a picture. */
  logo?: unknown;
  url?: unknown;
  desc?: unknown;
  mini?: boolean;
  /** What the DApp wants to change, behind an arrow. */
  typeLogo?: ImageSource;
}

const toText = (value: unknown) => (typeof value === 'string' ? value : '');

/** Tells which DApp asks. */
export function DAppInfoCard({ logo, url, desc, mini, typeLogo }: Props) {
  if (!logo && !url && !desc) return null;
  const picture = toText(logo) ? { uri: toText(logo) } : icon.dappIcon;
  return (
    <View style={[styles.card, mini && styles.miniCard]}>
      {typeLogo ? (
        <View style={styles.pair}>
          <Image source={picture} style={styles.small} />
          <Image source={icon.approveArrowRight} style={styles.arrow} />
          <Image source={typeLogo} style={styles.small} />
        </View>
      ) : (
        <Image source={picture} style={mini ? styles.mini : styles.large} />
      )}
      {toText(desc) ? (
        <Text numberOfLines={mini ? 2 : 4} style={styles.name}>
          {toText(desc)}
        </Text>
      ) : null}
      {toText(url) ? <Text style={styles.url}>{shortenAddress(toText(url))}</Text> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center', paddingVertical: 20, paddingHorizontal: 20 },
  miniCard: { paddingTop: 0, paddingBottom: 12, paddingHorizontal: 0 },
  pair: { flexDirection: 'row', alignItems: 'center' },
  arrow: { width: 24, height: 24, marginHorizontal: 12 },
  small: { width: 44, height: 44, borderRadius: 10 },
  mini: { width: 52, height: 52, borderRadius: 12 },
  large: { width: 58, height: 58, borderRadius: 14 },
  name: { marginTop: 10, color: color.t2, fontSize: 15, lineHeight: 21, textAlign: 'center' },
  url: { marginTop: 2, color: color.t4, fontSize: 12, lineHeight: 17, textAlign: 'center' },
});
