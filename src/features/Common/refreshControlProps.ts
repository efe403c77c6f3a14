import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export interface RefreshControlProps {
  refreshing: boolean;
  onRefresh: () => void;
  /** iPhones show it below the mark. */
  title?: string;
  /** False lets the content take the pull. */
  enabled?: boolean;
  /** Both come from the scrolling view that it is handed to. */
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}
