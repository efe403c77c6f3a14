import { keyValueStorage } from '@/platform/keyValueStorage';

const PREFIX = 'walletConnect:';

/** Where the client keeps its sessions and keys, beside the app's other entries. */
export const clientStorage = {
  async getKeys(): Promise<string[]> {
    const keys = await keyValueStorage.getAllKeys();
    return keys.filter((key) => key.startsWith(PREFIX)).map((key) => key.slice(PREFIX.length));
  },
  async getEntries<Value>(): Promise<[string, Value][]> {
    const keys = await clientStorage.getKeys();
    const entries = await keyValueStorage.multiGet(keys.map((key) => PREFIX + key));
    return entries.flatMap(([, text], index) =>
      text === null ? [] : [[keys[index] ?? '', JSON.parse(text) as Value]],
    );
  },
  async getItem<Value>(key: string): Promise<Value | undefined> {
    const text = await keyValueStorage.getItem(PREFIX + key);
    return text === null ? undefined : (JSON.parse(text) as Value);
  },
  setItem: (key: string, value: unknown): Promise<void> =>
    keyValueStorage.setItem(PREFIX + key, JSON.stringify(value ?? null)),
  removeItem: (key: string): Promise<void> => keyValueStorage.removeItem(PREFIX + key),
};

/** The client's own name for the entry of its sessions. */
const SESSIONS = 'wc@2:client:0.3//session';

/** Whether the client is needed at all. */
export const hasStoredSession = async (): Promise<boolean> =>
  Boolean((await clientStorage.getItem<unknown[]>(SESSIONS))?.length);
