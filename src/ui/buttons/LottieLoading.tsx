import { type StyleProp, View, type ViewStyle } from 'react-native';
import { t } from '@/i18n/translate';
import { Image } from '@/ui/icon/Image';
import { color, icon, size } from '@/ui/style';
import { Spin } from './Spin';

const WIDTH = 56;

/** The kit's animated loading mark: a ring that turns round the app's V. */
export function LottieLoading({ style }: { style?: StyleProp<ViewStyle> }) {
  return (
    <View role="progressbar" aria-label={t('loading')} style={[styles.mark, style]}>
      <Spin duration={1100}>
        <Image source={icon.loadingRing} style={styles.ring} />
      </Spin>
      <Image source={icon.loadingMark} style={styles.letter} />
    </View>
  );
}

/** Fills a page while its first data load. */
export const renderCommonLottieLoading = () => (
  <View style={styles.page}>
    <LottieLoading />
  </View>
);

const styles = {
  mark: { width: WIDTH, aspectRatio: 1, alignItems: 'center', justifyContent: 'center' },
  ring: { width: WIDTH, height: WIDTH },
  letter: { position: 'absolute', width: WIDTH * 0.45, height: WIDTH * 0.45 },
  page: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    paddingBottom: size.windowWidth * 0.4,
    backgroundColor: color.white,
  },
} as const;
