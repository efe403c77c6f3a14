import type { StyleProp, ViewStyle } from 'react-native';

export interface VideoPlayerProps {
  url: string;
  style?: StyleProp<ViewStyle>;
}
