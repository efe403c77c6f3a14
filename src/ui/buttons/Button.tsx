import { useRef } from 'react';
import {
  type GestureResponderEvent,
  Platform,
  Pressable,
  type StyleProp,
  Text,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { useFirstFocus } from '@/ui/modal/useFirstFocus';
import { color as colors, StyleSheet } from '@/ui/style';
import { Loading } from './Loading';

export interface ButtonProps {
  type?: 'primary' | 'success' | 'warning' | 'ghost';
  size?: 'default' | 'large' | 'small';
  title?: string;
  /** A background in place of the type's. */
  color?: string;
  onPress?: (event: GestureResponderEvent) => void;
  /** Acts as soon as the button is touched. */
  onPressIn?: (event: GestureResponderEvent) => void;
  disabled?: boolean;
  loading?: boolean;
  activeOpacity?: number;
  testID?: string;
  style?: StyleProp<ViewStyle>;
  containerStyle?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  accessibilityLabel?: string;
  /** The keyboard starts here when the dialog that holds the button opens. */
  hasFirstFocus?: boolean;
}

/** A browser makes a click of every touch: it would land on what lies there when the button has acted. */
const ACTS_ON_TOUCH = Platform.OS !== 'web';

export function Button({
  type = 'primary',
  size = 'default',
  title,
  color,
  onPress,
  onPressIn,
  disabled = false,
  loading = false,
  activeOpacity = 0.8,
  testID,
  style,
  containerStyle,
  textStyle,
  accessibilityLabel,
  hasFirstFocus,
}: ButtonProps) {
  const element = useFirstFocus(hasFirstFocus);
  const isOff = disabled || loading;
  const wasTouched = useRef(false);

  const handlePressIn = (event: GestureResponderEvent) => {
    wasTouched.current = true;
    onPressIn?.(event);
  };
  // Keys and screen readers press without a touch.
  const handlePress = (event: GestureResponderEvent) => {
    if (!wasTouched.current) onPressIn?.(event);
    wasTouched.current = false;
    onPress?.(event);
  };

  return (
    <View pointerEvents="box-none" style={containerStyle}>
      <Pressable
        ref={element}
        accessibilityRole="button"
        accessibilityLabel={accessibilityLabel ?? title}
        aria-disabled={isOff}
        aria-busy={loading}
        testID={testID}
        disabled={isOff}
        onPress={handlePress}
        onPressIn={ACTS_ON_TOUCH ? handlePressIn : undefined}
        android_ripple={RIPPLE}
        style={({ pressed }) => [
          buttonStyle.base,
          buttonStyle[type],
          buttonStyle[size],
          color !== undefined && { backgroundColor: color },
          style,
          isOff && buttonStyle.off,
          pressed && Platform.OS !== 'android' && { opacity: activeOpacity },
        ]}
      >
        {loading && <Loading color={colors.t13} style={buttonStyle.spinner} />}
        <Text
          numberOfLines={size === 'small' ? 1 : 2}
          style={[
            labelStyles.base,
            labelStyles[type],
            labelStyles[size],
            textStyle,
            isOff && labelStyles.off,
          ]}
        >
          {title}
        </Text>
      </Pressable>
    </View>
  );
}

const RIPPLE = { color: 'rgba(255, 255, 255, 0.25)', foreground: true };

const buttonStyle = StyleSheet.create({
  base: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 10,
    borderRadius: 8,
    overflow: 'hidden',
  },
  primary: { backgroundColor: colors.secondery3 },
  success: { backgroundColor: '#28a745' },
  warning: { backgroundColor: '#ffc107' },
  ghost: { backgroundColor: colors.white },
  default: { minHeight: 44, alignSelf: 'center' },
  large: { minHeight: 45, alignSelf: 'stretch' },
  small: { height: 28, alignSelf: 'center', paddingHorizontal: 16 },
  off: { backgroundColor: colors.line },
  spinner: { marginRight: 6 },
});

const labelStyles = StyleSheet.create({
  base: { fontWeight: '500', flexShrink: 1, textAlign: 'center' },
  primary: { color: colors.white },
  success: { color: colors.white },
  warning: { color: colors.white },
  ghost: { color: colors.t2 },
  default: { fontSize: 16, lineHeight: 20 },
  large: { fontSize: 17, lineHeight: 20 },
  small: { fontSize: 12 },
  off: { color: colors.t13 },
});
