import { beforeEach, expect, test, vi } from 'vitest';
import { secureStorage } from './secureStorage.native';

const { system, prompt, files } = vi.hoisted(() => ({
  system: new Map<string, string>(),
  prompt: { failure: '' },
  files: new Map<string, string>(),
}));

vi.mock('expo-secure-store', () => ({
  WHEN_UNLOCKED_THIS_DEVICE_ONLY: 1,
  getItemAsync: async (key: string) => {
    if (prompt.failure) throw new Error(`The call was rejected.\n→ Caused by: ${prompt.failure}`);
    return system.get(key) ?? null;
  },
  setItemAsync: async (key: string, value: string) => {
    if (!/^[\w.-]+$/.test(key) || value.length > 2048) throw new Error('refused by the system');
    system.set(key, value);
  },
  deleteItemAsync: async (key: string) => void system.delete(key),
}));

vi.mock('expo-sqlite/kv-store', () => ({
  SQLiteStorage: class {
    getItem = async (key: string) => files.get(key) ?? null;
    setItem = async (key: string, value: string) => void files.set(key, value);
    removeItem = async (key: string) => void files.delete(key);
    multiRemove = async (keys: string[]) => {
      for (const key of keys) files.delete(key);
    };
  },
}));

beforeEach(() => {
  system.clear();
  files.clear();
});

const large = (letter: string) => letter.repeat(50_000);

test('values of any size under any name, in clear nowhere outside the system store', async () => {
  await secureStorage.setItem('vault/1 ä', large('x'));
  await secureStorage.setItem('vault_1', 'short');
  expect(await secureStorage.getItem('vault/1 ä')).toBe(large('x'));
  expect(await secureStorage.getItem('vault_1')).toBe('short');
  expect([...files.values()].join()).not.toContain('x'.repeat(20));

  await secureStorage.setItem('vault/1 ä', 'now short');
  expect(await secureStorage.getItem('vault/1 ä')).toBe('now short');
  await secureStorage.setItem('vault/1 ä', large('y'));
  await secureStorage.removeItem('vault/1 ä');
  expect(await secureStorage.getItem('vault/1 ä')).toBeNull();
  expect(files.size).toBe(0);
});

test('a write that stops half-way leaves the old or the new value', async () => {
  const setFile = files.set.bind(files);
  const deleteFile = files.delete.bind(files);
  for (let steps = 0; steps < 5; steps++) {
    await secureStorage.setItem('vault', large('o'));
    let left = steps;
    const step = <Result>(run: () => Result) => {
      if (left-- <= 0) throw new Error('the app was closed');
      return run();
    };
    const spies = [
      vi.spyOn(files, 'set').mockImplementation((key, value) => step(() => setFile(key, value))),
      vi.spyOn(files, 'delete').mockImplementation((key) => step(() => deleteFile(key))),
    ];
    await secureStorage.setItem('vault', large('n')).catch(() => undefined);
    for (const spy of spies) spy.mockRestore();
    expect([large('o'), large('n')]).toContain(await secureStorage.getItem('vault'));
  }
});

test.each([
  ['Could not Authenticate the user: User canceled the authentication. Abbrechen', 'biometrics_cancel'],
  ['Could not Authenticate the user: Unknown error (code: 5). Vorgang abgebrochen.', 'biometrics_cancel'],
  ['Could not Authenticate the user: Timeout. Zeitüberschreitung.', 'biometrics_timeout'],
  ['Could not Authenticate the user: Lockout. Zu viele Versuche.', 'biometrics_auth_failed'],
  ['User canceled the operation.', 'biometrics_cancel'],
  ['Authentication failed. Provided passphrase/PIN is incorrect', 'biometrics_auth_failed'],
  ['I/O error.', 'I/O error.'],
])('a prompt that ends with "%s" fails with "%s"', async (failure, message) => {
  prompt.failure = failure;
  const answer = secureStorage.getItem('key', { requireAuthentication: true });
  await expect(answer)
    .rejects.toThrow(message)
    .finally(() => {
      prompt.failure = '';
    });
});
