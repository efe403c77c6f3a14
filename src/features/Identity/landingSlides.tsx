/*
 * Supplies the parts of the landing page's carousel: a frame, a slide chosen by its index, and
 * dots that mark the shown one. Slides and dots read the same list, so they agree in number and
 * order; the index itself comes from the caller.
 */
import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { type TextKey, t } from '@/i18n/translate';
import { Image, type ImageSource } from '@/ui/icon/Image';
import { color, StyleSheet } from '@/ui/style';
import { landingPictures } from './landingPictures';

/**
 * Titles also serve as React keys of the dots, so each must be different.
 */
const SLIDES: { picture: ImageSource; title: TextKey }[] = [
  { picture: landingPictures.chains, title: 'landing_page_title_1' },
  { picture: landingPictures.keys, title: 'landing_page_title_2' },
  { picture: landingPictures.apps, title: 'landing_page_title_3' },
];

export const SLIDE_COUNT = SLIDES.length;

export const LandingSlides = ({ children }: { children: ReactNode }) => (
  <View style={styles.slides}>{children}</View>
);

export const LandingSlide = ({ index }: { index: number }) => {
  // An index outside the list, such as 3, finds nothing and renders nothing.
  const slide = SLIDES[index];
  return slide ? (
    <View style={styles.slide}>
      <Image source={slide.picture} resizeMode="contain" style={styles.picture} />
      <Text style={styles.title}>{t(slide.title)}</Text>
    </View>
  ) : null;
};

/**
 * Hidden from screen readers, as the dots are only decoration. The shown one is 18 wide instead of
 * 6.
 */
export const LandingDots = ({ shown }: { shown: number }) => (
  <View aria-hidden style={styles.dots}>
    {SLIDES.map(({ title }, index) => (
      <View key={title} style={[styles.dot, shown === index && styles.dotOfShown]} />
    ))}
  </View>
);

/**
 * The picture may shrink below its height of 300, which leaves room for the title on short
 * screens.
 */
const styles = StyleSheet.create({
  slides: { flex: 1, minHeight: 160 },
  slide: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 20,
  },
  picture: { flexShrink: 1, width: '100%', height: 300 },
  title: {
    marginTop: 16,
    color: color.t2,
    fontSize: 20,
    lineHeight: 28,
    fontWeight: '600',
    textAlign: 'center',
  },
  dots: { flexDirection: 'row', justifyContent: 'center', gap: 6, marginTop: 14 },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: color.t7 },
  dotOfShown: { width: 18, backgroundColor: color.main },
});
