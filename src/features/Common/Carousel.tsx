import { useIsFocused } from '@react-navigation/native';
import { type ReactNode, useEffect, useState } from 'react';
import { type LayoutChangeEvent, type StyleProp, View, type ViewStyle } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  runOnJS,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { size } from '@/ui/style';

const MOVE = { duration: 420 };
/** Points by which a slide has to be drawn aside for the next one to come. */
const LEAST_DRAG = 40;

interface Props {
  count: number;
  /** Milliseconds until the next slide comes by itself, while the screen is in front. */
  interval: number;
  renderSlide: (index: number) => ReactNode;
  /** Drawn after the slides, with the one that is shown. */
  renderDots: (shown: number) => ReactNode;
  style?: StyleProp<ViewStyle>;
}

/** Slides that go round: any whole position shows one of them. */
export function Carousel({ count, interval, renderSlide, renderDots, style }: Props) {
  const [width, setWidth] = useState(0);
  const [target, setTarget] = useState(0);
  const position = useSharedValue(0);
  const isFocused = useIsFocused();
  const canMove = count > 1;
  const shown = count > 0 ? ((target % count) + count) % count : 0;

  useEffect(() => {
    position.value = withTiming(target, MOVE);
  }, [position, target]);

  useEffect(() => {
    if (!isFocused || !canMove) return;
    const timer = setTimeout(() => setTarget(target + 1), interval);
    return () => clearTimeout(timer);
  }, [isFocused, canMove, target, interval]);

  const settle = (drag: number) => {
    const step = Math.abs(drag) < LEAST_DRAG ? 0 : -Math.sign(drag);
    if (step === 0) position.value = withTiming(target, MOVE);
    else setTarget(target + step);
  };

  const swipe = Gesture.Pan()
    .enabled(canMove)
    .activeOffsetX([-12, 12])
    .failOffsetY([-12, 12])
    .onUpdate(({ translationX }) => {
      position.value = target - translationX / (width || 1);
    })
    .onEnd(({ translationX }) => {
      runOnJS(settle)(translationX);
    });

  return (
    <>
      <GestureDetector gesture={swipe} touchAction="pan-y">
        <View
          style={[styles.window, style]}
          onLayout={({ nativeEvent }: LayoutChangeEvent) => setWidth(nativeEvent.layout.width)}
        >
          {Array.from({ length: count }, (_, index) => (
            // Each slide has its place.
            // biome-ignore lint/suspicious/noArrayIndexKey: see above
            <Slide key={index} {...{ index, count, width, position }} isShown={shown === index}>
              {renderSlide(index)}
            </Slide>
          ))}
        </View>
      </GestureDetector>
      {renderDots(shown)}
    </>
  );
}

interface SlideProps {
  index: number;
  count: number;
  width: number;
  position: SharedValue<number>;
  isShown: boolean;
  children: ReactNode;
}

function Slide({ index, count, width, position, isShown, children }: SlideProps) {
  const place = useAnimatedStyle(() => {
    // How many slides away it is, by the shorter way round.
    const distance = (((index - position.value) % count) + count * 1.5) % count;
    return { transform: [{ translateX: (distance - count / 2) * width }] };
  }, [index, count, position, width]);

  return (
    <Animated.View aria-hidden={!isShown} style={[size.absoluteFillObject, place]}>
      {children}
    </Animated.View>
  );
}

const styles = { window: { overflow: 'hidden' } } satisfies Record<string, ViewStyle>;
