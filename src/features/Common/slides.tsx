import { type ReactNode, useEffect, useState } from 'react';
import Animated, {
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { size } from '@/ui/style';

export const MOVE = { duration: 420 };

interface Options {
  count: number;
  /** Milliseconds until the next slide comes by itself. */
  interval: number;
  isPlaying: boolean;
  /** Whether the first slide follows the last one, or the way leads back. */
  isLooping?: boolean;
}

/** The place among slides that go round: any whole position shows one of them. */
export function useSlides({ count, interval, isPlaying, isLooping = true }: Options) {
  const [target, setTarget] = useState(0);
  const position = useSharedValue(0);
  const isMoving = isPlaying && count > 1;
  const next = isLooping || target + 1 < count ? target + 1 : 0;

  useEffect(() => {
    position.value = withTiming(target, MOVE);
  }, [position, target]);

  useEffect(() => {
    if (!isMoving) return;
    const timer = setTimeout(() => setTarget(next), interval);
    return () => clearTimeout(timer);
  }, [isMoving, next, interval]);

  return { position, target, setTarget, shown: count > 0 ? ((target % count) + count) % count : 0 };
}

interface SlideProps {
  index: number;
  count: number;
  /** The extent of a slide in the direction of the movement. */
  length: number;
  /** "down" brings the next slide from above; else it comes from the right. */
  direction?: 'left' | 'down';
  position: SharedValue<number>;
  isShown: boolean;
  children: ReactNode;
}

export function Slide({ index, count, length, direction, position, isShown, children }: SlideProps) {
  const isVertical = direction === 'down';
  const place = useAnimatedStyle(() => {
    // How many slides away it is, by the shorter way round.
    const distance = (((index - position.value) % count) + count * 1.5) % count;
    const offset = (distance - count / 2) * length;
    return { transform: [isVertical ? { translateY: -offset } : { translateX: offset }] };
  }, [index, count, position, length, isVertical]);

  return (
    <Animated.View aria-hidden={!isShown} style={[size.absoluteFillObject, place]}>
      {children}
    </Animated.View>
  );
}
