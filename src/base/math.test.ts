import { expect, it } from 'vitest';
import { toBN, toFixed } from '@/base/math';

it('prints every number in plain digits', () => {
  expect([1e-7, '1e+30', 10n ** 24n].map((value) => toBN(value).toString())).toEqual([
    '0.0000001',
    `1${'0'.repeat(30)}`,
    `1${'0'.repeat(24)}`,
  ]);
  expect(toBN(1).div('1e24').toString()).toBe(`0.${'0'.repeat(23)}1`);
});

it('makes texts of a fixed length, and none of what is no number', () => {
  expect([toFixed('1.005', 2), toFixed('1.999', 2, 1), toFixed(2, 2)]).toEqual(['1.01', '1.99', '2.00']);
  expect([toFixed(undefined, 2), toFixed('abc', 2)]).toEqual(['', '']);
  expect([toBN(null).gt(0), toBN('').lte(0)]).toEqual([false, false]);
});

it('takes no number of endless length', () => {
  const values = [`0x${'f'.repeat(1e6)}`, '9'.repeat(1e6), '1e9999999'];
  expect(values.map((value) => toBN(value).isFinite())).toEqual([false, false, false]);
});
