/*
 * Puts every call to the SQLite store into one queue, a chain of promises whose end is kept in a
 * variable of the module.
 */
import { SQLiteStorage } from 'expo-sqlite/kv-store';
import type { KeyValueStorage } from './keyValueStorageTypes';

const entries = new SQLiteStorage('velmora-storage');

let last: Promise<unknown> = Promise.resolve();

/** One call at a time: side by side, writes could change places or find the database locked. */
function inTurn<Result>(run: () => Promise<Result>): Promise<Result> {
  const result = last.then(run);
  // The caller gets the failure through result, but the chain goes on from a settled copy: a
  // rejected one would skip every later call.
  last = result.catch(() => undefined);
  return result;
}

export const keyValueStorage: KeyValueStorage = {
  getItem: (key) => inTurn(() => entries.getItem(key)),
  setItem: (key, value) => inTurn(() => entries.setItem(key, value)),
  removeItem: (key) => inTurn(() => entries.removeItem(key)),
  getAllKeys: () => inTurn(() => entries.getAllKeys()),
  multiGet: (keys) => inTurn(() => entries.multiGet(keys)),
  multiSet: (pairs) => inTurn(() => entries.multiSet(pairs)),
  multiRemove: (keys) => inTurn(() => entries.multiRemove(keys)),
  clear: () => inTurn(() => entries.clear()),
};
