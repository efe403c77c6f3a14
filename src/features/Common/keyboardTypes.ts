import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export interface KeyboardFrameProps {
  style?: StyleProp<ViewStyle>;
  /** Points above the page that are no navigator's header. */
  offset?: number;
  children?: ReactNode;
}
