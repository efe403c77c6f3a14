import { useIsFocused } from '@react-navigation/native';
import { type ReactNode, useState } from 'react';
import { type LayoutChangeEvent, type StyleProp, View, type ViewStyle } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import { runOnJS, withTiming } from 'react-native-reanimated';
import { MOVE, Slide, useSlides } from './slides';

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

/** Slides that go round by themselves or by a swipe. */
export function Carousel({ count, interval, renderSlide, renderDots, style }: Props) {
  const [width, setWidth] = useState(0);
  const { position, target, setTarget, shown } = useSlides({ count, interval, isPlaying: useIsFocused() });

  const settle = (drag: number) => {
    const step = Math.abs(drag) < LEAST_DRAG ? 0 : -Math.sign(drag);
    if (step === 0) position.value = withTiming(target, MOVE);
    else setTarget(target + step);
  };

  const swipe = Gesture.Pan()
    .enabled(count > 1)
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
            <Slide key={index} {...{ index, count, position }} length={width} isShown={shown === index}>
              {renderSlide(index)}
            </Slide>
          ))}
        </View>
      </GestureDetector>
      {renderDots(shown)}
    </>
  );
}

const styles = { window: { overflow: 'hidden' } } satisfies Record<string, ViewStyle>;
