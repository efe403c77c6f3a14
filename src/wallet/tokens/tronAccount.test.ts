/*
 * Checks which unit each amount gets and how it is rounded and spaced.
 */
import { expect, it } from 'vitest';
import { formatResource, getBpFormatBy, getEnergyFormatBy } from './tronAccount';

// A value equal to a divisor stays in the smaller unit, and decimals are cut: 1000 / 1024 = 0.976…
// gives 0.97.
it.each([
  [0, 0, 0],
  [1000, '1\u202f000 μs', '0.97 KB'],
  [1500, '1.5 ms', '1.46 KB'],
  [2 ** 20, '1.04 s', '1\u202f024 KB'],
  [7.2e9, '2 h', '6.7 GB'],
])('writes %d of energy as %s and of bandwidth as %s', (value, energy, bandwidth) => {
  expect(formatResource(value, getEnergyFormatBy(value), true)).toBe(energy);
  expect(formatResource(value, getBpFormatBy(value), true)).toBe(bandwidth);
});
