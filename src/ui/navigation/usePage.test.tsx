/*
 * Follows notices through the real toast container, which is mounted before each test, while the
 * hook runs without a navigator, so `isOpen` depends on mounting alone.
 */
import { act, render, renderHook, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Toast } from '@/ui/toast/Toast';
import { ToastContainer } from '@/ui/toast/ToastContainer';
import { usePage } from './usePage';

const shown = (text: string) => screen.queryByText(text) !== null;

beforeEach(() => {
  vi.useFakeTimers();
  render(<ToastContainer />);
});
afterEach(() => {
  vi.useRealTimers();
});

it('keeps a notice while its work lasts, but not longer than its page', async () => {
  const { result, unmount } = renderHook(usePage);
  let finish = () => {};
  // Hands the promise's resolver to `finish`, so the test decides when the work ends.
  const work = () => new Promise<void>((resolve) => (finish = resolve));
  act(() => void result.current.during('first', work));
  expect(shown('first')).toBe(true);
  await act(async () => finish());
  expect(shown('first')).toBe(false);

  act(() => void result.current.during('second', work));
  expect([shown('second'), result.current.isOpen()]).toEqual([true, true]);
  act(unmount);
  expect([shown('second'), result.current.isOpen()]).toEqual([false, false]);
  // The work of the closed page is still pending; when it ends, its hide runs a second time and
  // must leave this newer notice alone.
  act(() => void Toast.loading('of another page'));
  await act(async () => finish());
  expect(shown('of another page')).toBe(true);
});
