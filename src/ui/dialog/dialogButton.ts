import type { ViewStyle } from 'react-native';
import { innerFocusRing } from '@/ui/theme/focusRing';

/** One of the buttons side by side at the foot of a dialog. */
export const dialogButton: ViewStyle = {
  ...innerFocusRing,
  flex: 1,
  height: 42,
  alignItems: 'center',
  justifyContent: 'center',
  paddingHorizontal: 10,
};
