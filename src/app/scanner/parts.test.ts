/*
 * Builds marked codes by hand and feeds them one after another through addPart to see which are
 * accepted and what text joinParts then gives. One table varies order, repeats, gaps and a switch
 * to another set of codes; the other holds texts that must be refused.
 */
import { expect, test } from 'vitest';
import { addPart, isMultipleQR, joinParts, type Parts } from './parts';

const part = (index: number, count: number, content: string) => `qr:${index}@${count}?${content}`;

/** What the reader has after these codes: the whole text, or the number of parts that it holds. */
const readAll = (texts: string[]) => {
  let parts: Parts = [];
  for (const text of texts) parts = addPart(parts, text) ?? parts;
  // An empty part is '' and not undefined, so it counts as read: '' at index 1 of 2 joins with 'a'
  // to 'a'.
  return joinParts(parts) ?? parts.filter((found) => found !== undefined).length;
};

const [one, two, three] = [part(0, 3, 'a'), part(1, 3, 'b'), part(2, 3, 'c')] as const;

test.each<[string, string[], string | number]>([
  ['in order', [one, two, three], 'abc'],
  ['in any order, some twice', [three, one, three, two], 'abc'],
  ['with a gap', [one, three, one], 2],
  ['with an empty part', [part(1, 2, ''), part(0, 2, 'a')], 'a'],
  ['with their marker inside', [part(0, 1, 'x').replace('qr', 'velmorav2://QR')], 'velmorav2://x'],
  ['after those of a code of another length', [one, two, part(0, 2, 'x'), part(1, 2, 'y')], 'xy'],
  ['after those of another code as long', [part(0, 3, 'x'), one, two, three], 'abc'],
])('parts %s', (_, texts, expected) => {
  expect(readAll(texts)).toBe(expected);
});

// 'plain' and the negative index don't match the marker, 3 of 3 and 0 of 0 fail the check that the
// index is below the count, and 999999999 exceeds the limit of 1000 before an array of that length
// is made.
test.each(['plain', part(3, 3, 'x'), part(0, 0, 'x'), part(0, 999999999, 'x'), 'qr:-1@2?x'])(
  '"%s" is no part',
  (text) => {
    expect(addPart([], text)).toBeUndefined();
  },
);

test('a marker is recognised', () => {
  expect([isMultipleQR(`a${one}`), isMultipleQR('qr:1?')]).toEqual([true, false]);
});
