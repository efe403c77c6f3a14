import { expect, test } from 'vitest';
import { UNLIMITED_APPROVE_VALUE } from '@/base/constants';
import { formatApproveValue } from './formatApproveValue';

test.each([
  [UNLIMITED_APPROVE_VALUE, 18, 'unlimited'],
  ['-1', 18, 'unlimited'],
  ['0x0', 18, '0'],
  [10n ** 18n, 18, '1.0000 DAI'],
  ['5', 0, 'unknown'],
  ['5', undefined, 'unknown'],
  ['0', undefined, 'unknown'],
  ['~', 6, 'unknown'],
])('an allowance of %s with %s decimals reads %s', (value, decimals, text) => {
  expect(formatApproveValue(value, 'DAI', decimals)).toBe(text);
});
