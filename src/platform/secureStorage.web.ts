import type { DBSchema } from 'idb';
import { indexedStore } from './indexedStore';
import type { SecureStorage } from './secureStorageTypes';

interface SecretEntry {
  iv: Uint8Array<ArrayBuffer>;
  data: ArrayBuffer;
  /** Left by versions that kept such secrets behind a mere question. */
  requireAuthentication?: boolean;
}

interface Schema extends DBSchema {
  keys: { key: string; value: CryptoKey };
  entries: { key: string; value: SecretEntry };
}

const store = indexedStore<Schema>('velmora-secrets', (database) => {
  database.createObjectStore('keys');
  database.createObjectStore('entries');
});

/** Removes the secrets that only a sensor may open: the browser can't hold them safely. */
async function removeUnprotected(): Promise<void> {
  const transaction = (await store.open()).transaction('entries', 'readwrite', { durability: 'strict' });
  for (let cursor = await transaction.store.openCursor(); cursor; cursor = await cursor.continue()) {
    if (cursor.value.requireAuthentication) await cursor.delete();
  }
  await transaction.done;
}

let removing: Promise<void> | undefined;

async function open() {
  removing ??= removeUnprotected();
  await removing.catch((error) => {
    removing = undefined;
    throw error;
  });
  return store.open();
}

// Also for users who don't open the key store any more.
if (globalThis.indexedDB) open().catch(() => {});

const encoder = new TextEncoder();

let isAsked = false;

/** Without its promise the browser may drop the app's data when the disk runs full. One that refuses may agree later. */
function askToKeepData(): void {
  if (isAsked) return;
  isAsked = true;
  globalThis.navigator?.storage?.persist?.().catch(() => {});
}

/** The browser keeps the key but never hands out its bytes. */
async function getKey(): Promise<CryptoKey> {
  askToKeepData();
  const database = await open();
  const existing = await database.get('keys', 'main');
  if (existing) return existing;
  if (!globalThis.crypto?.subtle) throw new Error('Secrets can be kept on a secure (https) address only');
  const fresh = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ]);
  // Another call or tab may have made one meanwhile: the first one stays.
  const transaction = database.transaction('keys', 'readwrite', { durability: 'strict' });
  const first = await transaction.store.get('main');
  if (!first) await transaction.store.put(fresh, 'main');
  await transaction.done;
  return first ?? fresh;
}

export const secureStorage: SecureStorage = {
  async getItem(key) {
    const entry = await (await open()).get('entries', key);
    if (!entry) return null;
    const algorithm = { name: 'AES-GCM', iv: entry.iv, additionalData: encoder.encode(key) };
    return new TextDecoder().decode(await crypto.subtle.decrypt(algorithm, await getKey(), entry.data));
  },
  async setItem(key, value, { requireAuthentication = false } = {}) {
    if (requireAuthentication) throw new Error('biometrics_auth_failed');
    const secretKey = await getKey();
    const iv = crypto.getRandomValues(new Uint8Array(12));
    const algorithm = { name: 'AES-GCM', iv, additionalData: encoder.encode(key) };
    const data = await crypto.subtle.encrypt(algorithm, secretKey, encoder.encode(value));
    const transaction = (await open()).transaction('entries', 'readwrite', { durability: 'strict' });
    await Promise.all([transaction.store.put({ iv, data }, key), transaction.done]);
  },
  async removeItem(key) {
    await (await open()).delete('entries', key);
  },
};
