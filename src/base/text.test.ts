import { expect, test } from 'vitest';
import { messageOf } from './text';

test.each([
  [new Error('refused'), 'refused'],
  [new TypeError(), 'TypeError'],
  ['refused', 'refused'],
  [{ code: 1, message: 'refused' }, 'refused'],
  [{ error: { message: 'refused' } }, 'refused'],
  [{ message: { text: 'refused' } }, 'unknown_error'],
  [{ code: 1 }, 'unknown_error'],
  [undefined, 'unknown_error'],
])('what a failure says: %o', (failure, message) => {
  expect(messageOf(failure)).toBe(message);
});
