import { View } from 'react-native';
import type { FocusTrapProps } from './focusTrapProps';

/** Keeps screen readers inside while it is shown. */
export const FocusTrap = ({ isActive = true, ...view }: FocusTrapProps) => (
  <View accessibilityViewIsModal={isActive} {...view} />
);
