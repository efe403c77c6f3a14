/*
 * Collects a name, a new password with its repetition, and a hint, for an identity or a wallet.
 * The fields live in one state object, and every change replaces it and tells the parent whether
 * something required is still empty. The parent reads nothing as the user types; it calls validate
 * and then getFormValue through the ref.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import type { TextInput } from 'react-native';
import { checkForm, useLoadingForm } from '@/features/Common/form';
import { leadTo } from '@/features/Common/PasswordSetting';
import { getPasswordRules } from '@/features/Common/passwordRules';
import { useBanner } from '@/features/Common/useBanner';
import { type TextKey, t } from '@/i18n/translate';
import { NewFormInput, StyleSheet } from '@/ui';
import type { FormRules } from '@/ui/form/validate';
import { emptyPassword, PasswordFields } from './PasswordFields';

export interface NamePasswordValue {
  name: string;
  password: string;
  passwordHint: string;
}

export interface NamePasswordFormHandle {
  /** Shows the first thing that is wrong. */
  validate: () => boolean;
  getFormValue: () => NamePasswordValue;
}

interface Props {
  ref?: Ref<NamePasswordFormHandle>;
  /** Hears after each change whether a required field is still empty. */
  onButtonEnable: (isIncomplete: boolean) => void;
  isFromIdentityNew?: boolean;
}

const LONGEST_NAME = 12;

const { promptStyle } = StyleSheet.create({ promptStyle: { marginTop: 8, fontSize: 12 } });

/**
 * The input cuts the name off at the same length, so in practice this rule catches the empty name.
 */
const nameRule: FormRules<{ name: string }, TextKey>['name'] = {
  validate: [{ validator: 'isLength', arguments: [1, LONGEST_NAME], message: 'invalid_wallet_name' }],
};

const emptyForm = { name: '', ...emptyPassword };

/** Name, new password and hint of an identity or a wallet. */
export function NamePasswordForm({ ref, onButtonEnable, isFromIdentityNew = false }: Props) {
  const [values, setValues] = useState(emptyForm);
  const [isNameFocused, setIsNameFocused] = useState(false);
  const form = useLoadingForm();
  const banner = useBanner();
  const passwordField = useRef<TextInput>(null);
  const { name, password, passwordHint } = values;

  // The handle is renewed on each render and so answers with the latest values. getFormValue
  // checks nothing itself, so validate has to come first; the repeated password is left out, as it
  // only serves the check.
  useImperativeHandle(ref, () => ({
    validate: () => {
      return checkForm(form, { name: nameRule, ...getPasswordRules(values) }, values);
    },
    getFormValue: () => ({ name, password, passwordHint }),
  }));

  // Looks at next, since values is still the old object here. A missing hint does not count, and
  // true means incomplete: a name and password without the repetition give true.
  const change = (next: typeof emptyForm) => {
    setValues(next);
    onButtonEnable(!next.name || !next.password || !next.passwordConfirm);
  };

  return (
    <>
      <NewFormInput
        testID="name"
        label={t(isFromIdentityNew ? 'identity_name' : 'wallet_name')}
        placeholder={t('wallet_name_hint')}
        maxLength={LONGEST_NAME}
        autoComplete="off"
        autoCorrect={false}
        {...leadTo(passwordField)}
        value={name}
        onChangeText={(text) => change({ ...values, name: text })}
        onFocus={() => setIsNameFocused(true)}
        onBlur={() => setIsNameFocused(false)}
        promptStyle={promptStyle}
        prompt={isNameFocused ? t('change_the_name_anytime_in_wallet_manage') : undefined}
      />
      <PasswordFields
        ref={passwordField}
        values={values}
        onChange={change}
        tip={{ banner, purpose: isFromIdentityNew ? 'identity_password_function' : 'password_function' }}
      />
    </>
  );
}
