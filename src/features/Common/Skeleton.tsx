/*
 * Draws a grey box whose opacity swings between two values, in a loop that an effect starts and
 * stops.
 */
import { useEffect, useRef } from 'react';
import { Animated, type DimensionValue, Easing, type StyleProp, type ViewStyle } from 'react-native';
import { nativeDriver } from '@/ui/nativeDriver';

interface Pulse {
  /** Of a half, in milliseconds. */
  duration: number;
  opacityRange: readonly [number, number];
}

interface Props {
  width: DimensionValue;
  height: DimensionValue;
  style?: StyleProp<ViewStyle>;
  animation?: Partial<Pulse>;
}

const PULSE: Pulse = { duration: 600, opacityRange: [0.2, 0.4] };

/** A pulsing grey box in the place of what is still loading. */
export function Skeleton({ width, height, style, animation }: Props) {
  // Callers may change one field and keep the default of the other.
  const { duration, opacityRange } = { ...PULSE, ...animation };
  // Taken apart because the effect compares its dependencies by identity: a range written inline
  // is a new array at each render and would restart the loop.
  const [low, high] = opacityRange;
  const opacity = useRef(new Animated.Value(PULSE.opacityRange[1])).current;
  useEffect(() => {
    const fadeTo = (toValue: number) =>
      Animated.timing(opacity, {
        toValue,
        duration,
        easing: Easing.ease,
        useNativeDriver: nativeDriver,
      });
    // With the defaults one round takes 1200 ms: 600 down to 0.2, then 600 up to 0.4.
    const pulse = Animated.loop(Animated.sequence([fadeTo(low), fadeTo(high)]));
    pulse.start();
    return () => pulse.stop();
  }, [opacity, duration, low, high]);
  return <Animated.View aria-hidden style={[box, { width, height, opacity }, style]} />;
}

const box = { borderRadius: 4, backgroundColor: '#EDF4F5' } as const;
