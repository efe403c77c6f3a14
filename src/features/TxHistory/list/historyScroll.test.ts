import { expect, test } from 'vitest';
import { getStickIndex } from './historyScroll';

test.each([
  ['the last header above the bar', [0, 50, 120], 0, [1]],
  ['no other than now', [0, 50, 120], 1, []],
  ['the first when all lie below the bar', [200, 300], 1, [0]],
  ['the last when the found one has scrolled out of reach', [-20000, 5000, 9000], 1, [2]],
])('the pinned section is that of %s', async (_, tops, current, told) => {
  const seen: number[] = [];
  const headers = tops.map((top) => ({
    measure: (answer: (...box: [number, number, number, number, number, number]) => void) =>
      answer(0, 0, 0, 0, 0, top),
  }));
  await getStickIndex(100, current, headers, (index) => seen.push(index));
  expect(seen).toEqual(told);
});
