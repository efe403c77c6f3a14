/*
 * Checks how the shared database handle opens, closes and recovers, with the real `openDatabase`
 * running behind a spy on an in-memory IndexedDB. Each case starts closed, with an empty database
 * and cleared call counts, and opens the database itself.
 */
import { IDBFactory } from 'fake-indexeddb';
import { beforeEach, expect, test, vi } from 'vitest';
import { captureException } from '@/base/errorReporter';
import { openDatabase } from '@/platform/database';
import type { Database } from '@/platform/databaseTypes';
import { closeRealm, getRealm, openRealm, tryRealm } from './realm';
import { LOCAL_DATA_TABLE } from './schemas';

vi.mock('@/base/errorReporter', () => ({ addBreadcrumb: vi.fn(), captureException: vi.fn() }));
// Wrapping the original keeps openings real, yet lets a case count them or make a single one fail.
vi.mock(import('@/platform/database'), async (importOriginal) => {
  const original = await importOriginal();
  return { openDatabase: vi.fn(original.openDatabase) };
});

const put = (key: string) => (realm: Database) =>
  realm.write(() => realm.create(LOCAL_DATA_TABLE, { key, data: '1' }));
const keys = () =>
  getRealm()
    .objects<{ key: string }>(LOCAL_DATA_TABLE)
    .map(({ key }) => key);

beforeEach(() => {
  // A handle left open would make `openRealm` return early, and the case would go on using the
  // previous database.
  closeRealm();
  globalThis.indexedDB = new IDBFactory();
  vi.clearAllMocks();
});

test('answers nothing before it is open, opens once, and reports what fails inside', async () => {
  expect(() => tryRealm(keys)).toThrow('please open realm');
  // The two calls made together share one pending opening, and the third finds the database open,
  // so `openDatabase` runs once.
  await Promise.all([openRealm(), openRealm()]);
  await openRealm();
  expect(openDatabase).toHaveBeenCalledOnce();

  expect(tryRealm(() => 5)).toEqual([true, 5]);
  const error = new Error('broken');
  expect(
    tryRealm(() => {
      throw error;
    }),
  ).toEqual([false, null]);
  expect(captureException).toHaveBeenCalledExactlyOnceWith(error, { tags: { category: 'realm' } });

  closeRealm();
  expect(() => tryRealm(keys)).toThrow('please open realm');
});

test('a database closed behind the back of the app opens again, with all waiting writes and listeners', async () => {
  await openRealm();
  const listener = vi.fn();
  getRealm().objects(LOCAL_DATA_TABLE).addListener(listener);
  // Closing the database itself, not through `closeRealm`, leaves the old handle in place. Its
  // `isClosed` sends both failed writes to the queue, and its listeners pass to the new handle.
  getRealm().close();

  expect([tryRealm(put('a')), tryRealm(put('b'))]).toEqual([
    [false, null],
    [false, null],
  ]);
  await vi.waitFor(() => expect(keys()).toEqual(['a', 'b']));
  expect(openDatabase).toHaveBeenCalledTimes(2);
  await vi.waitFor(() => expect(listener.mock.lastCall?.[0]).toHaveLength(2));
  expect(captureException).not.toHaveBeenCalled();
});

test('writes wait on when the database cannot be opened at first', async () => {
  await openRealm();
  getRealm().close();
  // The failed reopening is reported but leaves the write queued, so the next successful
  // `openRealm` runs it.
  vi.mocked(openDatabase).mockRejectedValueOnce(new Error('busy'));
  tryRealm(put('a'));
  await vi.waitFor(() => expect(captureException).toHaveBeenCalled());
  await openRealm();
  expect(keys()).toEqual(['a']);
});
