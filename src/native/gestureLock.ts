import { scrypt } from '@noble/hashes/scrypt.js';
import { base64 } from '@scure/base';
import { defaultCost, runScrypt } from '@/native/keyStore/vault/runScrypt';
import { randomBytes } from '@/platform/randomBytes';
import { UPDATE_GESTURE_PASSWORD } from '@/store/deviceActions';
import { dispatch, storeAccessor } from '@/store/storeAccessor';

// "scrypt", the base-2 logarithm of N, the salt and the digest, joined by "$".
const STORED_FORM = /^scrypt\$(\d{1,2})\$([^$]+)\$([^$]+)$/;

/** A drawn pattern: the indexes 0 to 8 of the touched points. */
const isGesturePattern = (text: string) => /^[0-8]+$/.test(text);

/** The user waits for it at every unlock, so it is lighter than what guards the keys. */
const getCost = () => Math.log2(defaultCost.N) - 2;

const toJob = (pattern: string, salt: Uint8Array, cost: number) => ({
  password: new TextEncoder().encode(pattern),
  salt,
  N: 2 ** cost,
  r: 8,
  p: 1,
  dkLen: 32,
});

const toStored = (cost: number, salt: Uint8Array, digest: Uint8Array) =>
  ['scrypt', cost, base64.encode(salt), base64.encode(digest)].join('$');

/** The text to store for a drawn pattern; it holds its own salt. */
export async function makeGestureLock(pattern: string): Promise<string> {
  const salt = randomBytes(16);
  const cost = getCost();
  return toStored(cost, salt, await runScrypt(toJob(pattern, salt, cost)));
}

/** As `makeGestureLock`, but the screen stands still meanwhile. */
function makeGestureLockSync(pattern: string): string {
  const salt = randomBytes(16);
  const cost = getCost();
  const { password, ...job } = toJob(pattern, salt, cost);
  return toStored(cost, salt, scrypt(password, salt, job));
}

/**
 * Takes what `makeGestureLock` has made, or an empty text, which switches the gesture lock off. A bare pattern
 * never reaches the store: it is digested here, which holds up the screen.
 */
export const updateGesturePassword = (gesture: string) => ({
  type: UPDATE_GESTURE_PASSWORD,
  password: isGesturePattern(gesture) ? makeGestureLockSync(gesture) : gesture,
});

/** Earlier versions stored the pattern itself: once drawn right, it makes way for its digest. */
async function verifyBarePattern(pattern: string, stored: string): Promise<boolean> {
  if (pattern !== stored) return false;
  const lock = await makeGestureLock(pattern);
  const isStillInUse = storeAccessor.getState().device.security.gesturePassword === stored;
  if (isStillInUse) dispatch(updateGesturePassword(lock));
  return true;
}

/** Whether the drawn pattern is the one that the stored text was made of. */
export async function verifyGestureLock(pattern: string, stored: string): Promise<boolean> {
  if (isGesturePattern(stored)) return verifyBarePattern(pattern, stored);
  const [, cost, salt, digest] = STORED_FORM.exec(stored) ?? [];
  if (!cost || !salt || !digest) return false;
  return base64.encode(await runScrypt(toJob(pattern, base64.decode(salt), Number(cost)))) === digest;
}
