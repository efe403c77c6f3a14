import { useIsFocused } from '@react-navigation/native';
import { type ReactNode, useState } from 'react';
import { type LayoutChangeEvent, type StyleProp, View, type ViewStyle } from 'react-native';
import { Slide, useSlides } from './slides';
import { useSwipeAside } from './useSwipeAside';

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

  const handlers = useSwipeAside({ isEnabled: count > 1, position, target, width, onSwiped: setTarget });

  return (
    <>
      <View
        {...handlers}
        style={[styles.window, style]}
        onLayout={({ nativeEvent }: LayoutChangeEvent) => setWidth(nativeEvent.layout.width)}
      >
        {/* Without a width all slides would lie on one another. */}
        {Array.from({ length: width > 0 ? count : Math.min(count, 1) }, (_, index) => (
          <Slide
            // biome-ignore lint/suspicious/noArrayIndexKey: each slide has its place
            key={index}
            index={index}
            count={count}
            position={position}
            length={width}
            isShown={shown === index}
          >
            {renderSlide(index)}
          </Slide>
        ))}
      </View>
      {renderDots(shown)}
    </>
  );
}

const styles = { window: { overflow: 'hidden' } } satisfies Record<string, ViewStyle>;
