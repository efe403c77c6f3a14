/*
 * Checks how a drawn pattern becomes a stored text and how a later drawing is compared with it.
 * One variable stands in for the store: `getState` reads it and `dispatch` writes it, so a test
 * sees when a mere check rewrites what is stored. It outlives a test, so the last one sets it
 * before use.
 */
import { expect, test } from 'vitest';
import type { RootState } from '@/store/state';
import { storeAccessor } from '@/store/storeAccessor';
import { makeGestureLock, updateGesturePassword, verifyGestureLock } from './gestureLock';

let stored = '';
Object.assign(storeAccessor, {
  getState: () => ({ device: { security: { gesturePassword: stored } } }) as RootState,
  dispatch: ({ password }: { password: string }) => {
    stored = password;
  },
});

test('only the drawn pattern opens its lock, and no two locks look alike', async () => {
  const locks = [await makeGestureLock('04873'), await makeGestureLock('04873')];
  expect(new Set(locks).size).toBe(2);
  for (const lock of locks) {
    expect(lock).not.toContain('04873');
    expect(await verifyGestureLock('04873', lock)).toBe(true);
    expect(await verifyGestureLock('04876', lock)).toBe(false);
  }
  // The second text has the right prefix but no salt or digest, so it doesn't match the stored
  // form and is refused before scrypt runs.
  for (const nothing of ['', 'scrypt$11$$']) expect(await verifyGestureLock('', nothing)).toBe(false);
});

test('a bare pattern never reaches the store, the other forms as they are', async () => {
  const { password } = updateGesturePassword('0123');
  expect(await verifyGestureLock('0123', password)).toBe(true);
  expect(updateGesturePassword(password).password).toBe(password);
  expect(updateGesturePassword('').password).toBe('');
});

test('the pattern that an earlier version stored opens once and is replaced by its digest', async () => {
  stored = '0123';
  expect([await verifyGestureLock('0124', stored), stored]).toEqual([false, '0123']);
  expect(await verifyGestureLock('0123', stored)).toBe(true);
  expect(stored).toMatch(/^scrypt/);
  expect(await verifyGestureLock('0123', stored)).toBe(true);

  // The user switches the lock off while the pattern is being digested.
  stored = '0123';
  // The call has compared the patterns and begun the digest when it returns its promise, so the
  // next assignment lands before the store is read again.
  const check = verifyGestureLock('0123', stored);
  stored = '';
  expect([await check, stored]).toEqual([true, '']);
});
