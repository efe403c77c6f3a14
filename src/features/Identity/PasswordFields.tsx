/*
 * Shows the password, its repetition and a hint as controlled fields. The form's owner keeps the
 * values and gets a whole new object on each edit, while focus and visibility are kept here and
 * shared by the first two fields.
 */
import { type Ref, useState } from 'react';
import type { TextInput } from 'react-native';
import { PasswordSetting } from '@/features/Common/PasswordSetting';
import type { NewPassword } from '@/features/Common/passwordRules';
import type { Banner } from '@/features/Common/useBanner';
import { type TextKey, t } from '@/i18n/translate';

export const emptyPassword: NewPassword = { password: '', passwordConfirm: '', passwordHint: '' };

interface Props<Values extends NewPassword> {
  /** Of the first field. */
  ref?: Ref<TextInput>;
  values: Values;
  /**
   * Gets the form's other fields back as well, which is why the type is generic.
   */
  onChange: (values: Values) => void;
  /** Tells what the password is for before it is typed. */
  tip?: { banner: Banner; purpose: TextKey };
}

/** The fields for a new password in a form that may have others. */
export function PasswordFields<Values extends NewPassword>({ ref, values, onChange, tip }: Props<Values>) {
  const [focused, setFocused] = useState(false);
  const [passwordVisible, setPasswordVisible] = useState(false);
  const { password, passwordConfirm, passwordHint } = values;
  // With a name of 'Anna' in the form, typing 'ab' as password yields the same object with only
  // `password` replaced. The owner must pass the result back as `values`, or the edit is lost.
  const change = (field: keyof NewPassword) => (text: string) => onChange({ ...values, [field]: text });

  const focus = () => {
    setFocused(true);
    // The tip is for an empty field only; coming back to a typed password shows no banner.
    if (!tip || password) return;
    const message = [t(tip.purpose), t('velmora_dont_store_password')];
    tip.banner.show(() => ({ type: 'info', message }));
  };
  const leave = () => {
    setFocused(false);
    tip?.banner.hide();
  };

  return (
    <PasswordSetting
      passwordProps={{
        ref,
        testID: 'password',
        password,
        passwordVisible,
        focused,
        onChangeText: change('password'),
        onFocus: focus,
        onBlur: leave,
      }}
      repeatProps={{
        testID: 'passwordConfirm',
        password,
        passwordVisible,
        focused,
        toggleVisible: () => setPasswordVisible(!passwordVisible),
        value: passwordConfirm,
        onChangeText: change('passwordConfirm'),
      }}
      hintProps={{ testID: 'passwordHint', value: passwordHint, onChangeText: change('passwordHint') }}
    />
  );
}
