import type { ViewProps } from 'react-native';

export interface FocusTrapProps extends ViewProps {
  /** False while something lies above. */
  isActive?: boolean;
}
