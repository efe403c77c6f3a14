import { expect, it } from 'vitest';
import { isValidEosAmount } from './amounts';

it.each([
  ['1.23456', undefined, 'unvalid_input_amount_and_$precision 4'],
  ['1e-7', undefined, 'unvalid_input_amount_and_$precision 4'],
  ['1.5', 0, 'please_input_an_integer'],
  ['abc', undefined, 'invalid_amount'],
  [-1, undefined, 'invalid_amount'],
])('refuses %s EOS', (value, decimals, message) => {
  expect(() => isValidEosAmount(value, decimals)).toThrow(message);
});

it('accepts EOS in whole and in parts', () => {
  expect([isValidEosAmount('10'), isValidEosAmount(0.0001)]).toEqual([true, true]);
});
