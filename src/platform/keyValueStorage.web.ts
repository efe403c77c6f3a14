/*
 * Keeps text entries in an IndexedDB database that opens on first use. Reads and writes go through
 * run, which takes the open database without waiting; writes also share one path that commits
 * their transaction by hand.
 */
import type { DBSchema, IDBPDatabase, IDBPObjectStore } from 'idb';
import { indexedStore } from './indexedStore';
import type { KeyValueStorage } from './keyValueStorageTypes';

interface Schema extends DBSchema {
  entries: { key: string; value: string };
}

/**
 * The store has no key path, so each put must name its key beside the value.
 */
const { open, getOpen } = indexedStore<Schema>('velmora-storage', (database) => {
  database.createObjectStore('entries');
});

type Entries = Pick<IDBPObjectStore<Schema, ['entries'], 'entries', 'readwrite'>, 'put' | 'delete' | 'clear'>;

/** Uses an open database at once, so that calls take effect in their order. */
const run = async <Result>(use: (database: IDBPDatabase<Schema>) => Promise<Result>): Promise<Result> =>
  use(getOpen() ?? (await open()));

const write = (change: (entries: Entries) => Promise<unknown>[]) =>
  run(async (database) => {
    const transaction = database.transaction('entries', 'readwrite', { durability: 'strict' });
    // change must make all its requests before it returns, because the commit right after it lets
    // no more in.
    const requests = change(transaction.store);
    // A write that waits for its answer is undone when the page closes; a committed one isn't.
    transaction.commit();
    // Waits for the transaction too: a request may succeed and its commit still fail.
    await Promise.all([...requests, transaction.done]);
  });

export const keyValueStorage: KeyValueStorage = {
  getItem: (key) => run(async (database) => (await database.get('entries', key)) ?? null),
  setItem: (key, value) => write((entries) => [entries.put(String(value), key)]),
  removeItem: (key) => write((entries) => [entries.delete(key)]),
  getAllKeys: () => run((database) => database.getAllKeys('entries')),
  multiGet: (keys) =>
    run((database) => {
      // One transaction serves all the reads, so no write can come between them.
      const { store } = database.transaction('entries');
      return Promise.all(keys.map(async (key) => [key, (await store.get(key)) ?? null]));
    }),
  multiSet: (pairs) => write((entries) => pairs.map(([key, value]) => entries.put(value, key))),
  multiRemove: (keys) => write((entries) => keys.map((key) => entries.delete(key))),
  clear: () => write((entries) => [entries.clear()]),
};
