import { randomBytes } from '@/platform/randomBytes';

const LENGTH = 21;
const URL_SAFE = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789_-';

/** An id that no one else draws and that can stand in an address. */
export const randomId = (): string =>
  Array.from(randomBytes(LENGTH), (byte) => URL_SAFE.charAt(byte % URL_SAFE.length)).join('');
