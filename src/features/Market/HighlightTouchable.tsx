import { PlatformTouchable, type PlatformTouchableProps } from '@/features/Common/PlatformTouchable';
import { color } from '@/ui/style';

/** A pressable surface that darkens a little while it is pressed. */
export const HighlightTouchable = (props: PlatformTouchableProps) => (
  <PlatformTouchable underlayColor={color.t9} {...props} />
);
