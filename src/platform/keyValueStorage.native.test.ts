import { expect, test, vi } from 'vitest';
import { keyValueStorage } from './keyValueStorage.native';

/**
 * Hoisted together with the mock, which Vitest moves above the imports.
 */
const files = vi.hoisted(() => new Map<string, string>());

vi.mock('expo-sqlite/kv-store', () => ({
  SQLiteStorage: class {
    getItem = async (key: string) => files.get(key) ?? null;
    /** Long texts take longer. */
    setItem = async (key: string, value: string) => {
      await new Promise((resolve) => setTimeout(resolve, value.length));
      if (value === 'refused') throw new Error('disk full');
      files.set(key, value);
    };
    multiRemove = async (keys: string[]) => {
      for (const key of keys) files.delete(key);
    };
  },
}));

test('calls take effect in their order, also after one that fails', async () => {
  // Side by side, "short" would land after 5 ms and be overwritten by the 40 letters after 40 ms.
  void keyValueStorage.setItem('db', 'long'.repeat(10));
  void keyValueStorage.setItem('db', 'short');
  const refused = keyValueStorage.setItem('db', 'refused');
  const [read] = await Promise.all([
    keyValueStorage.getItem('db'),
    expect(refused).rejects.toThrow('disk full'),
  ]);
  expect(read).toBe('short');

  void keyValueStorage.setItem('db', 'long'.repeat(10));
  await keyValueStorage.multiRemove(['db']);
  expect(files.size).toBe(0);
});
