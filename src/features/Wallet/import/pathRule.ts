import { isValidPath } from '@/base/validators';

/** What the place of a key in a phrase's tree has to meet. */
export const pathRule = {
  path: { validate: [{ validator: isValidPath, message: 'invalid_mnemonic_path' }] },
};
