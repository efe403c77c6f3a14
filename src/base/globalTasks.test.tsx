/*
 * Follows one task through its handlers: none yet, a mounted screen, a replacement, and none
 * again.
 */
import { render } from '@testing-library/react';
import { expect, it } from 'vitest';
import { dispatchTask, disposeTask, useDispose, useTasks } from './globalTasks';

const calls: unknown[] = [];

function Screen({ name }: { name: string }) {
  useDispose('webviewOnCopy', (payload) => void calls.push([name, payload]));
  return null;
}

it('gives a task to its latest handler, and to none once that screen has gone', () => {
  // Nothing listens yet, and the event isn't kept for later, so `calls` gets no entry.
  dispatchTask('webviewOnCopy');
  const { rerender, unmount } = render(<Screen name="first" />);
  rerender(<Screen name="second" />);
  const { dispatch, dispatchWebviewOnCopy } = useTasks('webviewOnCopy');
  expect(dispatchWebviewOnCopy).toBe(dispatch);
  dispatchWebviewOnCopy('text');
  disposeTask('webviewOnCopy', (payload) => void calls.push(['other', payload]));
  dispatch();
  // Unmounting clears every listener of the task, even 'other', which the screen didn't register.
  unmount();
  dispatch();
  expect(calls).toEqual([
    ['second', 'text'],
    ['other', undefined],
  ]);
});
