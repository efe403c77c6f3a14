import { expect, it, vi } from 'vitest';
import { getTimestamp } from '@/store/serverTime';

vi.mock('@/store/localData/globalSelectors', () => ({ selectDiffTime: () => -30 }));

it('corrects the clock of the phone by the offset of the backend', () => {
  vi.spyOn(Date, 'now').mockReturnValue(100_600);
  expect(getTimestamp()).toBe(71);
});
