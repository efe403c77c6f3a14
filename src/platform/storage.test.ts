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

test('a browser keeps no secret that only a sensor may open, and deletes those of earlier versions', async () => {
  const secrets = await loadSecrets();
  await secrets.setItem('identity', 'abc');
  const protectedWrite = secrets.setItem('derivedKey', 'abc', { requireAuthentication: true });
  await expect(protectedWrite).rejects.toThrow('biometrics_auth_failed');

  const raw = await openDB('velmora-secrets');
  const entry = await raw.get('entries', 'identity');
  await raw.put('entries', { ...entry, requireAuthentication: true }, 'derivedKey');
  vi.stubGlobal('confirm', () => true);
  const later = await restarted(loadSecrets);
  // Without a call: the key must go though nobody asks for it again.
  await vi.waitFor(async () => expect(await raw.getAllKeys('entries')).not.toContain('derivedKey'));
  raw.close();
  expect(await later.getItem('derivedKey')).toBeNull();
  expect(await later.getItem('identity')).toBe('abc');
  expect(await (await import('./biometrics')).getBiometricMode()).toBe('none');
});
