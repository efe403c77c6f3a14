/*
 * Shared pieces for the wallet import forms: the props they get, a hook that passes on scanned
 * text, the password fields and the confirm button. A form owns the values, starting from
 * emptyPassword, and gives them to both components; each edit comes back through onChange as a
 * complete new object.
 */
import { useEffect, useRef, useState } from 'react';
import type { ChainType } from '@/app/base/chainTypes';
import { PasswordSetting } from '@/components/Common/PasswordSetting';
import type { NewPassword } from '@/components/Common/passwordRules';
import { PrimaryActionButton } from '@/components/Identity/PrimaryActionButton';
import { t } from '@/i18n/translate';

/** What the import screen gives to its forms. */
export interface ImportFormProps {
  chainType: ChainType;
  /** Of the chain's default network. */
  chainId: number | string;
  /** What was scanned or handed over for the main field. */
  importContent: string;
}

export const emptyPassword: NewPassword = { password: '', passwordConfirm: '', passwordHint: '' };

/** Hands over what is scanned while the form is open; a text that comes again changes nothing. */
export function useScannedContent(content: string, take: (text: string) => void): void {
  // Starts with the content present on mount, so that text is never passed to take; a form has to
  // use it as its own initial value.
  const taken = useRef(content);
  // Runs after each render, so it calls the take of that render; the comparison keeps the repeats
  // cheap.
  useEffect(() => {
    if (content === taken.current) return;
    // Noted before take runs, so the render that take causes doesn't hand the same text over
    // again. Only the last text is remembered: after A, B, A the second A is taken once more.
    taken.current = content;
    take(content);
  });
}

interface PasswordProps {
  values: NewPassword;
  onChange: (values: NewPassword) => void;
}

export function PasswordFields({ values, onChange }: PasswordProps) {
  const [focused, setFocused] = useState(false);
  const [passwordVisible, setPasswordVisible] = useState(false);
  const { password, passwordConfirm, passwordHint } = values;
  // Spreads the values of the current render and replaces one field, so the parent must store what
  // it gets and pass it back, or the typing is lost.
  const change = (field: keyof NewPassword) => (text: string) => onChange({ ...values, [field]: text });

  return (
    <PasswordSetting
      passwordProps={{
        testID: 'password',
        password,
        passwordVisible,
        focused,
        onChangeText: change('password'),
        onFocus: () => setFocused(true),
        onBlur: () => setFocused(false),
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

interface ButtonProps {
  testID: string;
  /** The main field's text. */
  content: string;
  password: NewPassword;
  /**
   * Lets the form block the button for reasons of its own, on top of the empty fields.
   */
  submission: { isDisabled: boolean };
  onPress: () => void;
}

/**
 * Needs the main text, the password and its repetition, but not the hint. It only looks for empty
 * fields; whether the two passwords match is left to the form's onPress.
 */
export const ConfirmButton = ({ testID, content, password, submission, onPress }: ButtonProps) => (
  <PrimaryActionButton
    testID={testID}
    title={t('confirm')}
    disabled={!content || !password.password || !password.passwordConfirm || submission.isDisabled}
    onPress={onPress}
  />
);
