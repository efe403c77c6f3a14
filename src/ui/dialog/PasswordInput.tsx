/*
 * Draws a text field for a secret beside an eye button. One flag decides whether the field masks
 * its text, which eye is drawn and what the switch reports as checked. A press on the eye flips
 * the flag, takes the focus off the field through its ref and tells the caller the new state.
 */
import { memo, useRef, useState } from 'react';
import {
  Pressable,
  type StyleProp,
  type TextInput,
  type TextInputProps,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { t } from '@/i18n/translate';
import { TextField } from '@/ui/form/TextField';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet, size } from '@/ui/style';

export interface PasswordInputProps extends Omit<TextInputProps, 'style'> {
  style?: StyleProp<ViewStyle>;
  inputStyle?: StyleProp<TextStyle>;
  sideActionStyle?: StyleProp<ViewStyle>;
  onChangeVisible?: (visible: boolean) => void;
}

const TOUCH_MARGIN = 10;

/** A field for a secret, with an eye that shows or hides the text. */
export const PasswordInput = memo(function PasswordInput({
  autoFocus = false,
  placeholder = t('password'),
  style,
  inputStyle,
  sideActionStyle,
  onChangeVisible,
  ...rest
}: PasswordInputProps) {
  const [visible, setVisible] = useState(false);
  const input = useRef<TextInput>(null);

  const toggle = () => {
    // Both uses of `!visible` here read the value of this render, so the caller hears exactly what
    // was set: a hidden text gives true.
    setVisible(!visible);
    input.current?.blur();
    onChangeVisible?.(!visible);
  };

  // autoComplete and autoCorrect stand before `rest`, so a caller may override them. What stands
  // after it wins, which keeps secureTextEntry tied to the eye.
  return (
    <View style={[styles.row, style]}>
      <TextField
        ref={input}
        autoComplete="off"
        autoCorrect={false}
        {...rest}
        autoFocus={autoFocus}
        placeholder={placeholder}
        secureTextEntry={!visible}
        autoCapitalize="none"
        style={[styles.input, inputStyle]}
      />
      <Pressable
        accessibilityRole="switch"
        accessibilityLabel={t('show_password')}
        aria-checked={visible}
        testID="togglePassword"
        hitSlop={TOUCH_MARGIN}
        onPress={toggle}
        style={[styles.sideAction, sideActionStyle]}
      >
        <Image source={visible ? icon.showAssets : icon.hideAssets} style={styles.eye} />
      </Pressable>
    </View>
  );
});

const styles = StyleSheet.create({
  row: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
  },
  input: {
    flex: 1,
    minWidth: 0,
    height: '100%',
    padding: 0,
    color: color.t2,
    fontSize: 15,
  },
  sideAction: { paddingLeft: 10 },
  eye: { width: 20, height: 20 },
});
