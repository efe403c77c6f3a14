import { StyleSheet, View, type ViewStyle } from 'react-native';
import type { Movement, MovingViewProps } from './movingViewProps';

interface FramesStyle extends ViewStyle {
  animationKeyframes: Movement['animationName'];
}

/** A view that moves by itself, or whose changes of style take their time. */
export function MovingView({ movement, style, ...props }: MovingViewProps) {
  const { animationName, ...timing } = movement;
  const framesStyle: FramesStyle = { animationKeyframes: animationName };
  // Frames have to lie in a style sheet, which keeps equal ones once.
  const { frames } = StyleSheet.create({ frames: framesStyle });
  return <View {...props} style={[style, timing, frames]} />;
}
