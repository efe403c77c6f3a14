import { openDB } from 'idb';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

beforeEach(() => {
  vi.resetModules();
});

afterEach(() => {
  vi.unstubAllGlobals();
});

/** The module as a fresh start of the app loads it. */
async function restarted<Module>(load: () => Promise<Module>): Promise<Module> {
  vi.resetModules();
  return load();
}

const loadStorage = async () => (await import('./keyValueStorage')).keyValueStorage;
const loadSecrets = async () => (await import('./secureStorage')).secureStorage;

test('key-value storage keeps megabytes over a restart', async () => {
  const large = 'päyload'.repeat(700_000);
  await (await loadStorage()).setItem('db', large);
  await (await loadStorage()).setItem('device', '{}');

  const storage = await restarted(loadStorage);
  expect((await storage.getItem('db')) === large).toBe(true);
  expect(await storage.multiGet(['device', 'missing'])).toEqual([
    ['device', '{}'],
    ['missing', null],
  ]);

  await storage.multiRemove(['db', 'missing']);
  expect(await storage.getAllKeys()).toEqual(['device']);
});

test('key-value calls take effect in their order', async () => {
  const storage = await loadStorage();
  await storage.clear();
  void storage.setItem('a', 'first');
  void storage.removeItem('a');
  const read = storage.getItem('a');
  void storage.multiSet([['a', 'last']]);
  expect([await read, await storage.getItem('a')]).toEqual([null, 'last']);
});

test('the browser is asked in each run to keep the data, since it may refuse at first', async () => {
  const persist = vi.fn(async () => false);
  vi.stubGlobal('navigator', { storage: { persist } });
  for (const value of ['a', 'b']) await (await restarted(loadSecrets)).setItem('identity', value);
  expect(persist).toHaveBeenCalledTimes(2);
});

test('secrets survive a restart and lie nowhere in clear', async () => {
  const secret = 'test test test junk';
  await (await loadSecrets()).setItem('identity', secret);
  expect(await (await restarted(loadSecrets)).getItem('identity')).toBe(secret);

  const raw = await openDB('velmora-secrets');
  const [entry] = await raw.getAll('entries');
  const [key] = await raw.getAll('keys');
  raw.close();
  expect(new TextDecoder().decode(entry.data)).not.toContain('junk');
  expect(key.extractable).toBe(false);
});

test('simultaneous first writes share one key', async () => {
  const secrets = await loadSecrets();
  const names = ['a', 'b', 'c'];
  await Promise.all(names.map((name) => secrets.setItem(name, name)));
  expect(await Promise.all(names.map((name) => secrets.getItem(name)))).toEqual(names);
});

test('a protected secret is read with the consent of the user only', async () => {
  const secrets = await loadSecrets();
  await secrets.setItem('derivedKey', 'abc', { requireAuthentication: true });

  vi.stubGlobal('confirm', () => false);
  await expect(secrets.getItem('derivedKey')).rejects.toThrow('biometrics_cancel');
  vi.stubGlobal('confirm', () => true);
  expect(await secrets.getItem('derivedKey')).toBe('abc');
});
