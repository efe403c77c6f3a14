import type { DBSchema } from 'idb';
import { indexedStore } from './indexedStore';
import type { KeyValueStorage } from './keyValueStorageTypes';

interface Schema extends DBSchema {
  entries: { key: string; value: string };
}

const { open, getOpen } = indexedStore<Schema>('velmora-storage', (database) => {
  database.createObjectStore('entries');
});

export const keyValueStorage: KeyValueStorage = {
  async getItem(key) {
    return (await (await open()).get('entries', key)) ?? null;
  },
  async setItem(key, value) {
    const database = getOpen() ?? (await open());
    const transaction = database.transaction('entries', 'readwrite', { durability: 'strict' });
    const request = transaction.store.put(String(value), key);
    // A write that waits for its answer is undone when the page closes; a committed one isn't.
    transaction.commit();
    await Promise.all([request, transaction.done]);
  },
  async removeItem(key) {
    await (await open()).delete('entries', key);
  },
  async getAllKeys() {
    return (await open()).getAllKeys('entries');
  },
  async multiGet(keys) {
    const { store } = (await open()).transaction('entries');
    return Promise.all(
      keys.map(async (key) => [key, (await store.get(key)) ?? null] as [string, string | null]),
    );
  },
  async multiRemove(keys) {
    const { store, done } = (await open()).transaction('entries', 'readwrite');
    await Promise.all([...keys.map((key) => store.delete(key)), done]);
  },
  async clear() {
    await (await open()).clear('entries');
  },
};
