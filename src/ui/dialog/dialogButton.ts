import type { ViewStyle } from 'react-native';
import { innerFocusRing } from '@/ui/theme/focusRing';

/** One of the buttons side by side at the foot of a dialog. */
export const dialogButton: ViewStyle = {
  ...innerFocusRing,
  flexGrow: 1,
  flexShrink: 1,
  flexBasis: 0,
  height: 42,
  alignItems: 'center',
  justifyContent: 'center',
  paddingHorizontal: 10,
};
