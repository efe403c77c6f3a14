import { gcm } from '@noble/ciphers/aes.js';
import { base64 } from '@scure/base';
import * as SecureStore from 'expo-secure-store';
import { SQLiteStorage } from 'expo-sqlite/kv-store';
import { randomBytes, randomUUID } from './randomBytes';
import type { SecureOptions, SecureStorage } from './secureStorageTypes';

// The system's store holds small values alone. A larger one lies encrypted beside it, under a key and an id
// of its own that the system's store keeps: "sealed:" + id + ":" + key.
const LARGEST_PLAIN_VALUE = 1024;
const sealedValues = new SQLiteStorage('velmora-sealed');
const PLAIN = 'plain:';
const SEALED = 'sealed:';

const entryName = (key: string) =>
  key.replace(/[^A-Za-z\d.-]/g, (character) => `_${character.charCodeAt(0).toString(16)}_`);

const systemOptions = ({ requireAuthentication, prompt }: SecureOptions): SecureStore.SecureStoreOptions => ({
  requireAuthentication,
  authenticationPrompt: prompt,
  keychainAccessible: SecureStore.WHEN_UNLOCKED_THIS_DEVICE_ONLY,
});

/** What the systems say when their prompt ends without a proof. Code 5: something else took its place. */
const promptFailures: [RegExp, string][] = [
  [/cancel|code: 5\b/i, 'biometrics_cancel'],
  [/authenticate the user: timeout/i, 'biometrics_timeout'],
  [/authenticate the user|authentication failed/i, 'biometrics_auth_failed'],
];

async function askingUser<Result>(run: Promise<Result>): Promise<Result> {
  try {
    return await run;
  } catch (error) {
    const { message } = error as Error;
    const known = promptFailures.find(([words]) => words.test(message));
    throw known ? new Error(known[1]) : error;
  }
}

function sealedId(key: string): Promise<string | null> {
  return sealedValues.getItem(`id:${key}`);
}

async function seal(key: string, value: string): Promise<{ id: string; stored: string }> {
  const id = randomUUID();
  const secretKey = randomBytes(32);
  const nonce = randomBytes(12);
  const data = gcm(secretKey, nonce, new TextEncoder().encode(key)).encrypt(new TextEncoder().encode(value));
  await sealedValues.setItem(id, `${base64.encode(nonce)}:${base64.encode(data)}`);
  return { id, stored: `${SEALED}${id}:${base64.encode(secretKey)}` };
}

async function unseal(key: string, stored: string): Promise<string | null> {
  const [id = '', secretKey = ''] = stored.slice(SEALED.length).split(':');
  const sealed = await sealedValues.getItem(id);
  if (!sealed) return null;
  const [nonce = '', data = ''] = sealed.split(':');
  const cipher = gcm(base64.decode(secretKey), base64.decode(nonce), new TextEncoder().encode(key));
  return new TextDecoder().decode(cipher.decrypt(base64.decode(data)));
}

export const secureStorage: SecureStorage = {
  async getItem(key, options = {}) {
    const stored = await askingUser(SecureStore.getItemAsync(entryName(key), systemOptions(options)));
    if (stored === null) return null;
    return stored.startsWith(SEALED) ? unseal(key, stored) : stored.slice(PLAIN.length);
  },

  // The system's store changes last but for the clean-up: a stop at any point leaves the old or the new value.
  async setItem(key, value, options = {}) {
    const oldId = await sealedId(key);
    const sealed = value.length > LARGEST_PLAIN_VALUE ? await seal(key, value) : undefined;
    const stored = sealed?.stored ?? PLAIN + value;
    await askingUser(SecureStore.setItemAsync(entryName(key), stored, systemOptions(options)));
    if (sealed) await sealedValues.setItem(`id:${key}`, sealed.id);
    else if (oldId) await sealedValues.removeItem(`id:${key}`);
    if (oldId) await sealedValues.removeItem(oldId);
  },

  async removeItem(key) {
    await SecureStore.deleteItemAsync(entryName(key));
    const oldId = await sealedId(key);
    if (oldId) await sealedValues.multiRemove([`id:${key}`, oldId]);
  },
};
