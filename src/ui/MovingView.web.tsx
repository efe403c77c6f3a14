import { StyleSheet, View, type ViewStyle } from 'react-native';
import type { MovingViewProps } from './movingViewProps';

/** A view that moves by itself, or whose changes of style take their time. */
export function MovingView({ movement, style, ...props }: MovingViewProps) {
  const { animationName: animationKeyframes, ...timing } = movement;
  // Frames have to lie in a style sheet, which keeps equal ones once.
  const { frames } = StyleSheet.create({ frames: { animationKeyframes } as ViewStyle });
  return <View {...props} style={[style, timing, frames]} />;
}
