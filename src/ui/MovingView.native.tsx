import Animated from 'react-native-reanimated';
import type { MovingViewProps } from './movingViewProps';

export const MovingView = ({ movement, style, ...props }: MovingViewProps) => (
  <Animated.View {...props} style={[style, movement]} />
);
