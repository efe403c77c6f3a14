/*
 * Collects a name, a new password with its repetition, and a hint. The fields' values live here;
 * the parent learns through onButtonEnable whether something is missing, and through the ref it
 * first calls validate and then reads the values with getFormValue. Focus decides which prompt or
 * tip is visible.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import type { TextInput } from 'react-native';
import { checkForm, useLoadingForm } from '@/components/Common/form';
import { leadTo, PasswordSetting } from '@/components/Common/PasswordSetting';
import { getPasswordRules } from '@/components/Common/passwordRules';
import { useBanner } from '@/components/Common/useBanner';
import { t } from '@/i18n/translate';
import { NewFormInput, StyleSheet } from '@/libs/eui';
import type { FormRules } from '@/libs/eui/form/validate';

export interface NamePasswordValue {
  name: string;
  password: string;
  passwordHint: string;
}

/**
 * What a parent can call through the ref. getFormValue does no checking of its own, so validate
 * has to return true first.
 */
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

/**
 * Used twice: the input stops typing at this length, and the rule checks it again on validation,
 * where an empty name fails too.
 */
const LONGEST_NAME = 12;

const { promptStyle } = StyleSheet.create({ promptStyle: { marginTop: 8, fontSize: 12 } });

const nameRule: FormRules<{ name: string }>['name'] = {
  validate: [{ validator: 'isLength', arguments: [1, LONGEST_NAME], message: 'invalid_wallet_name' }],
};

const emptyForm = { name: '', password: '', passwordConfirm: '', passwordHint: '' };

/** Name, new password and hint of an identity or a wallet. */
export function NamePasswordForm({ ref, onButtonEnable, isFromIdentityNew = false }: Props) {
  const [values, setValues] = useState(emptyForm);
  // The password and its repetition both receive the same flag, which follows the focus of the
  // first one.
  const [focused, setFocused] = useState<'name' | 'password'>();
  const [passwordVisible, setPasswordVisible] = useState(false);
  const form = useLoadingForm();
  const tip = useBanner();
  const passwordField = useRef<TextInput>(null);
  const { name, password, passwordHint } = values;

  // There is no dependency list, so the handle is rebuilt after each render and its functions see
  // the latest values. A fixed list without the values would leave them reading old text.
  useImperativeHandle(ref, () => ({
    validate: () => {
      return checkForm(form, { name: nameRule, ...getPasswordRules(values) }, values);
    },
    // The repetition stays out, since it only serves the check.
    getFormValue: () => ({ name, password, passwordHint }),
  }));

  const change = (field: keyof typeof emptyForm) => (text: string) => {
    // Built first because setValues shows its effect only in the next render; the check below
    // would otherwise miss the text just typed.
    const next = { ...values, [field]: text };
    setValues(next);
    // The argument is true while something is missing: name and password filled but no repetition
    // gives true. The hint is optional and can't change the answer. Nothing is reported before the
    // first change, so the parent needs its own starting state.
    if (field !== 'passwordHint') onButtonEnable(!next.name || !next.password || !next.passwordConfirm);
  };

  const focusPassword = () => {
    setFocused('password');
    // The tip explains what the password is for, so it is left out once something has been typed.
    if (password) return;
    const purpose = isFromIdentityNew ? 'identity_password_function' : 'password_function';
    tip.show(() => ({ type: 'info', message: [t(purpose), t('velmora_dont_store_password')] }));
  };

  // Shared by the name and password fields; hiding the tip on leaving the name is harmless because
  // only the password shows one.
  const leave = () => {
    setFocused(undefined);
    tip.hide();
  };

  return (
    <>
      <NewFormInput
        testID="name"
        label={t('identity_name')}
        placeholder={t('wallet_name_hint')}
        maxLength={LONGEST_NAME}
        autoComplete="off"
        autoCorrect={false}
        {...leadTo(passwordField)}
        value={name}
        onChangeText={change('name')}
        onFocus={() => setFocused('name')}
        onBlur={leave}
        promptStyle={promptStyle}
        prompt={focused === 'name' ? t('change_the_name_anytime_in_wallet_manage') : undefined}
      />
      <PasswordSetting
        passwordProps={{
          ref: passwordField,
          testID: 'password',
          password,
          passwordVisible,
          focused: focused === 'password',
          onChangeText: change('password'),
          onFocus: focusPassword,
          onBlur: leave,
        }}
        repeatProps={{
          testID: 'passwordConfirm',
          password,
          passwordVisible,
          focused: focused === 'password',
          toggleVisible: () => setPasswordVisible(!passwordVisible),
          value: values.passwordConfirm,
          onChangeText: change('passwordConfirm'),
        }}
        hintProps={{ testID: 'passwordHint', value: passwordHint, onChangeText: change('passwordHint') }}
      />
    </>
  );
}
