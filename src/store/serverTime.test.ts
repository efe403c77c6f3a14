/*
 * Checks that the stored offset is added to the device clock once that clock has been rounded to
 * whole seconds.
 */
import { expect, it, vi } from 'vitest';
import { globalDiffTimeDb } from '@/store/localData/globalStates';
import { startLocalDataStore } from '@/store/localData/testStore';
import { getTimestamp } from '@/store/serverTime';
import { showLocalData } from '@/store/testStore';

it('corrects the clock of the phone by the offset of the backend', () => {
  startLocalDataStore();
  showLocalData(globalDiffTimeDb, -30);
  vi.spyOn(Date, 'now').mockReturnValue(100_600);
  // 100,600 ms is 100.6 s, which rounds up to 101, and 101 - 30 = 71; rounding down would give 70.
  expect(getTimestamp()).toBe(71);
});
