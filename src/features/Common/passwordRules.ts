import { isStrongPassword } from '@/base/validators';
import type { TextKey } from '@/i18n/translate';
import type { FormRules } from '@/ui/form/validate';

export interface NewPassword {
  password: string;
  passwordConfirm: string;
  passwordHint: string;
}

export const LONGEST_HINT = 42;

/** What every new password has to meet. */
export const getPasswordRules = ({ password }: NewPassword): FormRules<NewPassword, TextKey> => ({
  password: {
    validate: [{ validator: (value) => isStrongPassword(value), message: 'at_least_8_characters' }],
  },
  passwordConfirm: {
    validate: [{ validator: 'equals', arguments: [password], message: 'password_dont_match' }],
  },
  passwordHint: {
    validate: [
      {
        validator: 'isLength',
        arguments: [0, LONGEST_HINT],
        message: 'password_hint_less_than_42_characters',
      },
    ],
  },
});
