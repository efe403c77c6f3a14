/*
 * Shows the banners as a carousel with a row of dots, and opens the page of the one touched. The
 * carousel asks for slides and dots by index through callbacks, and a touched slide is first
 * reported to analytics, then followed.
 */
import { memo } from 'react';
import { Pressable, View } from 'react-native';
import { CacheImage } from '@/features/Common/CacheImage';
import { Carousel } from '@/features/Common/Carousel';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { DappBanner } from '@/store/localData/dappStates';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, StyleSheet, size } from '@/ui/style';

const INTERVAL = 3000;

/**
 * A banner without an address is still reported but opens nothing. The test for undefined keeps a
 * missing id from being sent as the text "undefined", while an id of 0 is sent as "0".
 */
function toBanner({ id, url, title }: DappBanner): void {
  track('browser_dapp$banner', { entryIndex: id === undefined ? undefined : String(id), url, title });
  if (url) NavigationService.navigate({ screen: 'DappView', passProps: { url, title } });
}

/**
 * A banner without a logo leaves its slide empty but still counts: three banners, one of them
 * without a logo, make three slides and three dots.
 */
const Slide = ({ banner }: { banner: DappBanner }) =>
  banner.logo ? (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={banner.title || t('browse')}
      testID="banner"
      onPress={() => toBanner(banner)}
      style={styles.slide}
    >
      <CacheImage source={{ uri: banner.logo }} defaultSource={null} style={styles.picture} />
    </Pressable>
  ) : null;

/** Pages that the backend advertises. Without any, the top of the screen stays free for the search bar. */
export const DiscoveryBanner = memo(function DiscoveryBanner({ banners }: { banners: DappBanner[] }) {
  // The floating search bar needs 5 + 38 + 8 = 51 points and a hairline below the top inset, which
  // fits into these 80.
  if (banners.length === 0) return <View style={styles.placeholder} />;
  // An index beyond the list draws no slide. The dots lie over the picture and let touches through
  // to it.
  return (
    <View>
      <Carousel
        count={banners.length}
        interval={INTERVAL}
        renderSlide={(index) => banners[index] && <Slide banner={banners[index]} />}
        renderDots={(shown) => (
          <View aria-hidden style={styles.dots}>
            {banners.map((_, index) => (
              // Banners may repeat.
              // biome-ignore lint/suspicious/noArrayIndexKey: see above
              <View key={index} style={[styles.dot, shown === index && styles.dotOfShown]} />
            ))}
          </View>
        )}
        style={styles.carousel}
      />
    </View>
  );
});

const styles = StyleSheet.create({
  placeholder: { height: 80 + size.safeAreaTopHeight },
  carousel: { height: 205 },
  slide: { flex: 1 },
  picture: { width: '100%', height: 205 },
  dots: { position: 'absolute', right: 20, bottom: 34, flexDirection: 'row', pointerEvents: 'none' },
  dot: {
    width: 5,
    height: 3,
    marginLeft: 2.5,
    borderRadius: 1.5,
    opacity: 0.2,
    backgroundColor: color.white,
  },
  dotOfShown: { width: 8, opacity: 1 },
});
