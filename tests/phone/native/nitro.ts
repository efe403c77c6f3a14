/** The native cryptography. */
import { type Bytes, fromBase64, toBase64 } from './bytes';
import { ask, call, device } from './host';
import { watchGaps } from './views';

type Scrypt = [password: Bytes, salt: Bytes, N: number, r: number, p: number, most: number, length: number];
type Pbkdf2 = [password: Bytes, salt: Bytes, iterations: number, length: number, digest: string];

/**
 * The gap in the list skips most, the sixth argument, which the host isn't sent. Password and salt
 * travel as base64.
 */
const scryptRequest = (...[password, salt, N, r, p, , length]: Scrypt) =>
  [toBase64(password), toBase64(salt), { N, r, p, length }] as const;
const pbkdf2Request = (...[password, salt, iterations, length, digest]: Pbkdf2) =>
  [toBase64(password), toBase64(salt), { iterations, length, digest }] as const;

const objects: Record<string, object> = {
  Scrypt: {
    // The two forms differ in ask, which is awaited, and call, which answers at once. .buffer
    // hands out the whole underlying buffer, so fromBase64 has to return an array that fills its
    // buffer exactly.
    deriveKey: async (...args: Scrypt) => fromBase64(await ask('scrypt', ...scryptRequest(...args))).buffer,
    deriveKeySync: (...args: Scrypt) => fromBase64(call('scryptSync', ...scryptRequest(...args))).buffer,
  },
  Pbkdf2: {
    pbkdf2: async (...args: Pbkdf2) => fromBase64(await ask('pbkdf2', ...pbkdf2Request(...args))).buffer,
    pbkdf2Sync: (...args: Pbkdf2) => fromBase64(call('pbkdf2Sync', ...pbkdf2Request(...args))).buffer,
  },
};

export function installNitro(): void {
  Object.assign(globalThis, {
    NitroModulesProxy: {
      version: device.nitro,
      buildType: 'release',
      // An unknown name still gets an object, an empty one, and each member read from it is
      // reported as a gap under that name.
      createHybridObject: (name: string) => watchGaps(objects[name] ?? {}, name),
      hasHybridObject: () => true,
      hasNativeState: () => true,
      isHybridObject: () => false,
      // Hands back the very same value; nothing is copied.
      box: (value: unknown) => ({ unbox: () => value }),
      createNativeArrayBuffer: (length: number) => new ArrayBuffer(length),
      getAllHybridObjectNames: () => Object.keys(objects),
      updateMemorySize() {},
    },
  });
}
