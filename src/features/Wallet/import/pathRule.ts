import { isValidPath } from '@/base/validators';
import type { TextKey } from '@/i18n/translate';
import type { FormRules } from '@/ui/form/validate';

/** What the place of a key in a phrase's tree has to meet. */
export const pathRule: FormRules<{ path: string }, TextKey> = {
  path: { validate: [{ validator: isValidPath, message: 'invalid_mnemonic_path' }] },
};
