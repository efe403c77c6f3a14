import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Toast } from '@/ui';
import { showSuccess } from './successToast';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it.each([
  ['has gone', () => {}],
  ['gave way to another', () => void Toast.info('No network')],
  ['was hidden', () => void Toast.hide()],
])('goes on once when the notice %s', (_, disturb) => {
  const goOn = vi.fn();
  showSuccess('Created', goOn);
  vi.advanceTimersByTime(500);
  disturb();
  expect(goOn).not.toHaveBeenCalled();
  vi.advanceTimersByTime(5000);
  expect(goOn).toHaveBeenCalledOnce();
});
