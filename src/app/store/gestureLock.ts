import { scrypt, scryptAsync } from '@noble/hashes/scrypt';
import { base64 } from '@scure/base';
import { randomBytes } from '@/platform/randomBytes';

const SCHEME = 'scrypt';
const COST = 13;

/** A drawn pattern: the indexes 0 to 8 of the touched points. */
export const isGesturePattern = (text: string) => /^[0-8]+$/.test(text);

const parameters = (cost: number) => ({ N: 2 ** cost, r: 8, p: 1, dkLen: 32 });

const join = (cost: number, salt: Uint8Array, digest: Uint8Array) =>
  [SCHEME, cost, base64.encode(salt), base64.encode(digest)].join('$');

/** As `makeGestureLock`, at once: nothing else runs meanwhile. */
export function digestGesture(pattern: string): string {
  const salt = randomBytes(16);
  return join(COST, salt, scrypt(pattern, salt, parameters(COST)));
}

/** The text to store for a drawn pattern; it holds its own salt. */
export async function makeGestureLock(pattern: string): Promise<string> {
  const salt = randomBytes(16);
  return join(COST, salt, await scryptAsync(pattern, salt, parameters(COST)));
}
