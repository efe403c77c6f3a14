import { act, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ToastContainer } from '@/ui/toast/ToastContainer';
import { Toast } from './Toast';

const wait = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));
const open = <T,>(show: () => T): T => {
  let result: T | undefined;
  act(() => {
    result = show();
  });
  return result as T;
};
const shown = (text: string) => screen.queryByText(text) !== null;

beforeEach(() => {
  vi.useFakeTimers();
  render(<ToastContainer />);
});
afterEach(() => {
  vi.runOnlyPendingTimers();
  vi.useRealTimers();
});

it('replaces the last toast at once and never tells its caller', async () => {
  const onFirstClose = vi.fn();
  const onSecondClose = vi.fn();
  open(() => Toast.info('a', onFirstClose));
  await wait(1000);
  open(() => Toast.info('b', onSecondClose));
  expect([shown('a'), shown('b')]).toEqual([false, true]);

  await wait(1499);
  expect(onSecondClose).not.toHaveBeenCalled();
  await wait(1);
  expect(onSecondClose).toHaveBeenCalledOnce();
  expect(shown('b')).toBe(true);
  await wait(100);
  expect(shown('b')).toBe(false);
  expect(onFirstClose).not.toHaveBeenCalled();
});

it('leaves a toast alone that was shown while the last one slid out', async () => {
  open(() => Toast.info('done', () => Toast.loading('next step')));
  await wait(1500);
  await wait(5000);
  expect(shown('next step')).toBe(true);
});

it('clears the layer before the callback of hide runs, and settles after it', async () => {
  open(() => Toast.loading('signing'));
  await wait(60_000);
  expect(shown('signing')).toBe(true);

  const steps: string[] = [];
  const hiding = open(() => Toast.hide(() => steps.push(shown('signing') ? 'shown' : 'gone')));
  void hiding.then(() => steps.push('settled'));
  await wait(0);
  expect(steps).toEqual(['gone', 'settled']);
});

it('draws a list of texts as lines in a banner and as one text in a box', () => {
  open(() => Toast.warning(['one', 'two']));
  expect([shown('one'), shown('two')]).toEqual([true, true]);
  open(() => Toast.success(['one', 'two']));
  expect(shown('onetwo')).toBe(true);
});
