/*
 * Drives SignModal with fake timers through three stages of one second each, the second of which
 * fails. It shows that a hidden sheet runs nothing, that each result reaches the next stage, and
 * that a failure ends the run and lets the user leave.
 */
import { act, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { SignModal } from './SignModal';

it('runs the stages in order and can be left only when one has failed', async () => {
  vi.useFakeTimers();
  const ran: unknown[] = [];
  const wait = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));
  const makeStage = (text: string, run: () => unknown) => ({
    config: { icon: undefined, text },
    async handler(_context: object, previous: unknown) {
      ran.push([text, previous]);
      await new Promise((resolve) => setTimeout(resolve, 1000));
      return run();
    },
  });
  const stages = [
    makeStage('first', () => 'key'),
    makeStage('second', () => {
      throw new Error('no validators today');
    }),
    makeStage('third', () => undefined),
  ];
  const onClose = vi.fn();
  const onQuit = vi.fn();
  const sheet = (visible: boolean) => (
    <SignModal visible={visible} stages={stages} onClose={onClose} onQuit={onQuit} />
  );
  const { rerender } = render(sheet(false));
  await wait(2000);
  expect(ran).toEqual([]);

  rerender(sheet(true));
  // At 1500 ms the first stage is done and the second half way, so there is no way out yet.
  await wait(1500);
  expect(screen.queryByTestId('quitStages')).toBeNull();
  // The second stage fails at 2000 ms; by 2500 the third would have been recorded, had it started.
  await wait(1000);
  expect(ran).toEqual([
    ['first', undefined],
    ['second', 'key'],
  ]);
  expect(screen.getByText('no validators today')).toBeTruthy();

  act(() => screen.getByTestId('quitStages').click());
  await wait(1000);
  expect([onClose.mock.calls.length, onQuit.mock.calls.length]).toEqual([1, 1]);
  expect(screen.queryByText('first')).toBeNull();
  vi.useRealTimers();
});
