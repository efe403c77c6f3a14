import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { Animated } from 'react-native';
import { useInert } from '@/platform/inert';
import { nativeDriver } from '@/ui/nativeDriver';
import { size } from '@/ui/style';

/** Lets the slides run to a whole position. */
export const moveTo = (position: Animated.Value, toValue: number): void =>
  Animated.timing(position, { toValue, duration: 420, useNativeDriver: nativeDriver }).start();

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
  const [position] = useState(() => new Animated.Value(0));
  const isMoving = isPlaying && count > 1;
  const next = isLooping || target + 1 < count ? target + 1 : 0;

  useEffect(() => moveTo(position, target), [position, target]);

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
  position: Animated.Value;
  isShown: boolean;
  children: ReactNode;
}

export function Slide({ index, count, length, direction, position, isShown, children }: SlideProps) {
  const place = useMemo(() => {
    // How many slides away it is, by the shorter way round.
    const distance = Animated.modulo(Animated.subtract(index + count * 1.5, position), count);
    const offset = Animated.multiply(Animated.subtract(distance, count / 2), length);
    const isVertical = direction === 'down';
    return {
      transform: [isVertical ? { translateY: Animated.multiply(offset, -1) } : { translateX: offset }],
    };
  }, [index, count, position, length, direction]);

  return (
    <Animated.View ref={useInert(!isShown)} aria-hidden={!isShown} style={[size.absoluteFillObject, place]}>
      {children}
    </Animated.View>
  );
}
