import { randomBytes } from '@/platform/randomBytes';

const ID_LENGTH = 21;
const URL_SAFE = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789_-';

/** A text that no one can foresee. */
export const generateRandomString = (length: number): string =>
  Array.from(randomBytes(length), (byte) => URL_SAFE.charAt(byte % URL_SAFE.length)).join('');

/** An id that no one else draws and that can stand in an address. */
export const randomId = (): string => generateRandomString(ID_LENGTH);
