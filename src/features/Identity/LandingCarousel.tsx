import { useIsFocused } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { type LayoutChangeEvent, Text, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  runOnJS,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { t } from '@/i18n/translate';
import { Image, type ImageSource } from '@/ui';
import { color, StyleSheet } from '@/ui/style';
import { landingPictures } from './landingPictures';

const SLIDES = [
  { picture: landingPictures.chains, title: 'landing_page_title_1' },
  { picture: landingPictures.keys, title: 'landing_page_title_2' },
  { picture: landingPictures.apps, title: 'landing_page_title_3' },
];
const COUNT = SLIDES.length;

const INTERVAL = 5000;
const MOVE = { duration: 420 };
/** Points by which a slide has to be drawn aside for the next one to come. */
const LEAST_DRAG = 40;

/** The slides go round: any whole position shows one of them. */
const slideAt = (position: number) => ((position % COUNT) + COUNT) % COUNT;

export function LandingCarousel() {
  const [width, setWidth] = useState(0);
  const [target, setTarget] = useState(0);
  const position = useSharedValue(0);
  const isFocused = useIsFocused();

  useEffect(() => {
    position.value = withTiming(target, MOVE);
  }, [position, target]);

  useEffect(() => {
    if (!isFocused) return;
    const timer = setTimeout(() => setTarget(target + 1), INTERVAL);
    return () => clearTimeout(timer);
  }, [isFocused, target]);

  const settle = (drag: number) => {
    const step = Math.abs(drag) < LEAST_DRAG ? 0 : -Math.sign(drag);
    if (step === 0) position.value = withTiming(target, MOVE);
    else setTarget(target + step);
  };

  const swipe = Gesture.Pan()
    .activeOffsetX([-12, 12])
    .failOffsetY([-12, 12])
    .onUpdate(({ translationX }) => {
      position.value = target - translationX / (width || 1);
    })
    .onEnd(({ translationX }) => {
      runOnJS(settle)(translationX);
    });

  return (
    <View
      style={styles.carousel}
      onLayout={({ nativeEvent }: LayoutChangeEvent) => setWidth(nativeEvent.layout.width)}
    >
      <GestureDetector gesture={swipe}>
        <View style={styles.window}>
          {SLIDES.map((slide, index) => (
            <Slide
              key={slide.title}
              {...slide}
              index={index}
              width={width}
              position={position}
              isShown={slideAt(target) === index}
            />
          ))}
        </View>
      </GestureDetector>
      <View aria-hidden style={styles.dots}>
        {SLIDES.map(({ title }, index) => (
          <View key={title} style={[styles.dot, slideAt(target) === index && styles.dotOfShown]} />
        ))}
      </View>
    </View>
  );
}

interface SlideProps {
  picture: ImageSource;
  title: string;
  index: number;
  width: number;
  position: SharedValue<number>;
  isShown: boolean;
}

function Slide({ picture, title, index, width, position, isShown }: SlideProps) {
  const place = useAnimatedStyle(() => {
    // How many slides away it is, by the shorter way round.
    const distance = (((index - position.value) % COUNT) + COUNT * 1.5) % COUNT;
    return { transform: [{ translateX: (distance - COUNT / 2) * width }] };
  }, [index, position, width]);

  return (
    <Animated.View aria-hidden={!isShown} style={[styles.slide, place]}>
      <Image source={picture} resizeMode="contain" style={styles.picture} />
      <Text style={styles.title}>{t(title)}</Text>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  carousel: { flex: 1, minHeight: 160 },
  window: { flex: 1, overflow: 'hidden' },
  slide: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    left: 0,
    right: 0,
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
