/** Texts of any size under text keys. An absent entry reads as null. Calls take effect in their order. */
export interface KeyValueStorage {
  getItem(key: string): Promise<string | null>;
  setItem(key: string, value: string): Promise<void>;
  removeItem(key: string): Promise<void>;
  getAllKeys(): Promise<string[]>;
  /** The entries in the order of the keys. */
  multiGet(keys: string[]): Promise<[string, string | null][]>;
  /** All entries or none are stored. */
  multiSet(entries: [string, string][]): Promise<void>;
  multiRemove(keys: string[]): Promise<void>;
  clear(): Promise<void>;
}
