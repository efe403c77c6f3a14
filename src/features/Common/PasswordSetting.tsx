import { type RefObject, useRef } from 'react';
import { Platform, Pressable, TextInput, View } from 'react-native';
import { toPlainCharacters } from '@/base/text';
import { t } from '@/i18n/translate';
import { FormPasswordStrengthChecker, Image, NewFormInput, type NewFormInputProps } from '@/ui';
import { color, icon, StyleSheet, size } from '@/ui/style';

/** Nothing may learn, correct or keep what is typed into these fields. */
const secret = {
  autoCapitalize: 'none',
  autoComplete: 'off',
  autoCorrect: false,
  spellCheck: false,
  textContentType: 'none',
} as const;

interface PasswordProps extends NewFormInputProps {
  focused?: boolean;
  passwordVisible?: boolean;
  password: string;
}

export const Password = ({ focused, passwordVisible, password, ...field }: PasswordProps) => (
  <NewFormInput
    label={t('set_password')}
    placeholder={t('input_password')}
    value={password}
    {...secret}
    secureTextEntry={!passwordVisible}
    sideAction={focused ? FormPasswordStrengthChecker(password, t) : undefined}
    sideActionStyle={styles.sideAction}
    {...field}
  />
);

interface PasswordRepeatProps extends NewFormInputProps {
  /** The password that is to be repeated. */
  password: string;
  /** Whether the password is being typed: its length shows then. */
  focused?: boolean;
  passwordVisible?: boolean;
  toggleVisible?: () => void;
}

export const PasswordRepeat = ({
  password,
  focused,
  passwordVisible = false,
  toggleVisible,
  ...field
}: PasswordRepeatProps) => (
  <NewFormInput
    placeholder={t('repeat_password')}
    {...secret}
    secureTextEntry={!passwordVisible}
    prompt={focused ? describeLength(password) : undefined}
    promptStyle={styles.prompt}
    sideActionStyle={styles.sideAction}
    sideAction={
      <Pressable
        accessibilityRole="switch"
        accessibilityLabel={t('show_password')}
        aria-checked={passwordVisible}
        testID="toggleVisible"
        hitSlop={TOUCH_MARGIN}
        onPress={toggleVisible}
      >
        <Image source={passwordVisible ? icon.showAssets : icon.hideAssets} style={styles.eye} />
      </Pressable>
    }
    {...field}
  />
);

const describeLength = (password: string) =>
  password ? `${password.length} ${t('characters')}` : t('at_least_8_characters');

export const PasswordHint = (field: NewFormInputProps) => (
  <NewFormInput
    label={t('password_hint_optional')}
    placeholder={t('input_password_hint_new')}
    autoComplete="off"
    {...field}
  />
);

export const PasswordSeparator = () => (
  <View style={styles.between}>
    <View style={styles.separator} />
  </View>
);

/** Between two password fields it keeps iOS from proposing a password of its own. */
export const EmptyInput = () =>
  Platform.OS === 'ios' ? (
    <TextInput accessible={false} importantForAccessibility="no" editable={false} style={emptyInput} />
  ) : null;

/** The keyboard's return key goes on to another field. */
export const leadTo = (next: RefObject<TextInput | null>) =>
  ({
    returnKeyType: 'next',
    submitBehavior: 'submit',
    onSubmitEditing: () => next.current?.focus(),
  }) as const;

interface Props {
  passwordProps: PasswordProps;
  repeatProps: PasswordRepeatProps;
  hintProps?: NewFormInputProps;
}

/** The key store keeps new passwords in plain characters, and so both fields read alike, hidden or not. */
const takePlain = ({ onChangeText }: NewFormInputProps) => ({
  onChangeText: (text: string) => onChangeText?.(toPlainCharacters(text)),
});

/** A new password, typed twice, and a hint for the day when it is forgotten. */
export function PasswordSetting({ passwordProps, repeatProps, hintProps }: Props) {
  const repeat = useRef<TextInput>(null);
  const hint = useRef<TextInput>(null);
  return (
    <>
      <Password
        wrapperStyle={styles.joined}
        containerStyle={styles.upper}
        {...leadTo(repeat)}
        {...passwordProps}
        {...takePlain(passwordProps)}
      />
      <PasswordSeparator />
      <EmptyInput />
      <PasswordRepeat
        ref={repeat}
        containerStyle={styles.lower}
        {...leadTo(hint)}
        {...repeatProps}
        {...takePlain(repeatProps)}
      />
      <PasswordHint ref={hint} {...hintProps} />
    </>
  );
}

const TOUCH_MARGIN = 12;

const emptyInput = { width: 0.1, height: 0.1 };

const styles = StyleSheet.create({
  joined: { marginBottom: 0 },
  upper: { borderBottomLeftRadius: 0, borderBottomRightRadius: 0 },
  lower: { borderTopLeftRadius: 0, borderTopRightRadius: 0 },
  between: { backgroundColor: color.white },
  separator: { height: size.pixel, marginLeft: 25, backgroundColor: color.t8 },
  sideAction: { marginLeft: 10 },
  prompt: { marginTop: 8, fontSize: 12 },
  eye: { width: 20, height: 20 },
});
