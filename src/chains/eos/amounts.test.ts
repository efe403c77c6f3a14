import { expect, it } from 'vitest';
import { isValidEosAmount } from './amounts';

it.each([
  ['1.23456', undefined, /unvalid input amount and \$precision/],
  ['1e-7', undefined, /unvalid input amount and \$precision/],
  ['1.5', 0, /please input an integer/],
  ['abc', undefined, /invalid amount/],
  [-1, undefined, /invalid amount/],
])('refuses %s EOS', (value, decimals, message) => {
  expect(() => isValidEosAmount(value, decimals)).toThrow(message);
});

it('accepts EOS in whole and in parts', () => {
  expect([isValidEosAmount('10'), isValidEosAmount(0.0001)]).toEqual([true, true]);
});
