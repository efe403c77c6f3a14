import { expect, it } from 'vitest';
import { is } from '@/base/is';

const cases: [keyof typeof is, unknown[], unknown[]][] = [
  [
    'numberLike',
    [0, -1.5, '1.5', ' 5. ', '.5', '1e-7'],
    ['', ' ', '.', 'abc', '0x10', '1,5', Number.NaN, null, `${'1'.repeat(1e5)}x`],
  ],
  ['positiveIntegerLike', [1, '44', '007'], [0, '0', -1, 1.5, '1.5', '', 'x']],
  ['validValue', [0, false, 'a'], [undefined, null, '', Number.NaN]],
  ['empty', ['', null, undefined, [], {}, new Map()], ['a', [0], { a: 1 }, 0]],
  ['safeString', ['own-domain.com', 'localhost'], ['', 'a b', 'a@b', 'own.com\n']],
  ['hexMessage', ['0xAB'], ['0x', 'ab', '0xg']],
  ['rgbColor', ['rgb(1, 2, 3)', 'rgba(1,2,3,0.5)'], ['rgb(1,2)', 'red']],
  ['hexColorOrHexAlpha', ['#fff', 'ffffff', '#ffffff80'], ['#ff', '#ggg']],
  [
    'externalGoogleCDNUrl',
    ['https://lh3.googleusercontent.com/a=s64'],
    ['https://googleusercontent.com.evil.com/', 'https://evilgoogleusercontent.com/'],
  ],
  ['DeepLink', ['velmorav2://wc?uri='], ['https://velmorav2://', '']],
];

it.each(cases)('%s', (name, accepted, refused) => {
  const test = is[name] as (value: unknown) => boolean;
  expect(accepted.filter((value) => !test(value))).toEqual([]);
  expect(refused.filter((value) => test(value))).toEqual([]);
});
