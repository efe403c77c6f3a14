import { Text, View } from 'react-native';
import { isolateText } from '@/base/text';
import { CacheImage } from '@/features/Common/CacheImage';
import { t } from '@/i18n/translate';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { PagePreloadOptions } from '../bridge/pageOptions';
import { usePageOptions } from './PageOptionsContext';

interface Props {
  logo?: string | null;
  dappName?: string | null;
  url: string;
  /** The site is not one of the maker's own. */
  isOutside: boolean;
}

/** Covers the page until it has loaded. */
export function LoadingCard({ logo, dappName, url, isOutside }: Props) {
  const { bbg } = usePageOptions();
  return (
    <View testID="loadingCard" style={[styles.card, { backgroundColor: PagePreloadOptions.colorPipe(bbg) }]}>
      <CacheImage
        source={logo ? { uri: logo } : icon.dappIcon}
        defaultSource={icon.defaultDappIcon}
        style={styles.logo}
      />
      <Text numberOfLines={1} ellipsizeMode="tail" style={styles.name}>
        {isolateText(dappName || url)}
      </Text>
      {isOutside ? <Text style={styles.warning}>{t('go_third_page_warning')}</Text> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    position: 'absolute',
    top: 2,
    left: 0,
    right: 0,
    bottom: 0,
    alignItems: 'center',
    paddingTop: 150,
    paddingHorizontal: 30,
  },
  logo: { width: 52, height: 52, borderRadius: 12, borderWidth: size.pixel, borderColor: color.line },
  name: { maxWidth: 270, marginTop: 14, fontSize: 17, color: color.t2 },
  warning: { marginTop: 12, fontSize: 13, lineHeight: 19, textAlign: 'center', color: color.t4 },
});
