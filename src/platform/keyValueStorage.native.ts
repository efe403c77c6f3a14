import { SQLiteStorage } from 'expo-sqlite/kv-store';
import type { KeyValueStorage } from './keyValueStorageTypes';

const entries = new SQLiteStorage('velmora-storage');

export const keyValueStorage: KeyValueStorage = {
  getItem: (key) => entries.getItem(key),
  setItem: (key, value) => entries.setItem(key, value),
  removeItem: (key) => entries.removeItem(key),
  getAllKeys: () => entries.getAllKeys(),
  multiGet: (keys) => entries.multiGet(keys),
  multiRemove: (keys) => entries.multiRemove(keys),
  clear: () => entries.clear(),
};
