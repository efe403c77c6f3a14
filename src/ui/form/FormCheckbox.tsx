/*
 * Draws a checkbox with an icon and an optional label, and works with or without an owner that
 * holds its state. Presses and the space key meet in one toggle, which reports the opposite of
 * what is drawn. The icon follows from the checked and disabled states.
 */
import { type ReactNode, useState } from 'react';
import {
  type ImageStyle,
  Pressable,
  type StyleProp,
  Text,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { keyHandlers } from '@/ui/elements/keyHandlers';
import { Image, type ImageSource } from '@/ui/icon/Image';
import { icon as icons } from '@/ui/style';

export interface CheckboxStyles {
  wrapper?: StyleProp<ViewStyle>;
  icon?: StyleProp<ImageStyle>;
  iconRight?: StyleProp<TextStyle>;
}

interface Props {
  /** Given, the owner decides what is drawn. */
  checked?: boolean;
  defaultChecked?: boolean;
  disabled?: boolean;
  onChange?: (event: { target: { checked: boolean } }) => void;
  icon?: {
    normal?: ImageSource;
    checked?: ImageSource;
    normal_disable?: ImageSource;
    checked_disable?: ImageSource;
  };
  /** Replaces the default styles as a whole. */
  styles?: CheckboxStyles;
  testID?: string;
  accessibilityLabel?: string;
  children?: ReactNode;
}

/**
 * Widens the area that takes presses without moving the layout.
 */
const TOUCH_MARGIN = 10;

export const CheckboxStyle = {
  wrapper: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  icon: { width: 21, height: 21 },
  iconRight: { marginLeft: 8, flexShrink: 1 },
} satisfies CheckboxStyles;

const defaultIcons = {
  normal: icons.uncheckLighter,
  checked: icons.checkedBlue,
  normal_disable: icons.uncheck,
  checked_disable: icons.checkedBlue,
};

export function FormCheckbox({
  checked,
  defaultChecked = false,
  disabled = false,
  onChange,
  icon,
  styles = CheckboxStyle,
  testID,
  accessibilityLabel,
  children,
}: Props) {
  // Only a real boolean hands control to the owner; undefined leaves the state here.
  const isControlled = typeof checked === 'boolean';
  const [isChecked, setIsChecked] = useState(checked ?? defaultChecked);
  // Setting state while rendering makes React render again before the old state is shown. The
  // comparison ends it after one extra pass.
  if (isControlled && checked !== isChecked) setIsChecked(checked);

  const toggle = () => {
    // The key handler does not go through Pressable's disabled, so the check is needed here too.
    if (disabled) return;
    // With an owner the icon stays as it is until a new checked value arrives.
    if (!isControlled) setIsChecked(!isChecked);
    onChange?.({ target: { checked: !isChecked } });
  };

  const state = isChecked ? 'checked' : 'normal';
  // A disabled, checked box gives "checked_disable"; an icon the caller leaves out falls back to
  // the default of that same name.
  const iconName = disabled ? (`${state}_disable` as const) : state;
  // React Native allows bare text only inside Text, so strings and numbers are wrapped and
  // elements are drawn as they are.
  const isText = typeof children === 'string' || typeof children === 'number';

  return (
    <Pressable
      role="checkbox"
      aria-checked={isChecked}
      aria-disabled={disabled}
      aria-label={accessibilityLabel}
      testID={testID}
      disabled={disabled}
      hitSlop={TOUCH_MARGIN}
      onPress={toggle}
      {...keyHandlers({ ' ': toggle })}
    >
      <View style={styles.wrapper}>
        <Image source={icon?.[iconName] ?? defaultIcons[iconName]} style={styles.icon} />
        {isText ? <Text style={styles.iconRight}>{children}</Text> : children}
      </View>
    </Pressable>
  );
}
