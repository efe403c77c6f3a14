import { Platform, Pressable, type PressableProps, type StyleProp, type ViewStyle } from 'react-native';
import { color } from '@/ui/style';
import { innerFocusRing } from '@/ui/theme/focusRing';

export interface PlatformTouchableProps extends Omit<PressableProps, 'style'> {
  style?: StyleProp<ViewStyle>;
  /** The ground while it is pressed. */
  underlayColor?: string;
  /** Given where one of several rows is chosen. */
  isChosen?: boolean;
}

/** The pressable surface of rows: a ripple on Android, a highlight elsewhere. */
export function PlatformTouchable({
  style,
  underlayColor = color.t6,
  isChosen,
  ...rest
}: PlatformTouchableProps) {
  return (
    <Pressable
      accessibilityRole={isChosen === undefined ? 'button' : 'radio'}
      aria-checked={isChosen}
      android_ripple={{ color: underlayColor }}
      {...rest}
      style={({ pressed }) => [
        innerFocusRing,
        style,
        pressed && Platform.OS !== 'android' && { backgroundColor: underlayColor },
      ]}
    />
  );
}
