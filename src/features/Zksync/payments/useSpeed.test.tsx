/*
 * Runs the hook under fake timers with a fee source that fails once, and checks that the first fee
 * is asked for again after a wait, and that unmounting cancels that retry.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useSpeed } from './useSpeed';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('a lost answer about the first fee leaves no withdrawal waiting for good', async () => {
  const getFee = vi.fn(async () => '5').mockRejectedValueOnce(new Error('timeout'));
  const { result, unmount } = renderHook(() => useSpeed(getFee, 'ETH'));
  await act(() => vi.advanceTimersByTimeAsync(0));
  expect(result.current.speed.fee).toBeUndefined();
  await act(() => vi.advanceTimersByTimeAsync(10_000));
  expect(result.current.speed).toEqual({ isFast: false, fee: '5' });

  unmount();
  // `mockClear` resets the call count but keeps the answer '5', so the last check counts the
  // second mount alone.
  getFee.mockClear().mockRejectedValueOnce(new Error('timeout'));
  const left = renderHook(() => useSpeed(getFee, 'ETH'));
  await act(() => vi.advanceTimersByTimeAsync(0));
  left.unmount();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(getFee).toHaveBeenCalledTimes(1);
});
