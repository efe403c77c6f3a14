import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import Animated from 'react-native-reanimated';

interface Props {
  /** Milliseconds a turn. */
  duration?: number;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

const turn = { from: { transform: [{ rotate: '0deg' }] }, to: { transform: [{ rotate: '360deg' }] } };

/** Turns its children at constant speed, without end. */
export function Spin({ duration = 1000, style, children }: Props) {
  return (
    <Animated.View
      style={[
        style,
        {
          animationName: turn,
          animationDuration: `${duration}ms`,
          animationIterationCount: 'infinite',
          animationTimingFunction: 'linear',
        },
      ]}
    >
      {children}
    </Animated.View>
  );
}
