/*
 * Draws patterns on a pad of 300 in straight moves from centre to centre and checks which points
 * are taken.
 */
import { expect, it } from 'vitest';
import { extendPattern, getCentre } from './pattern';

const SIDE = 300;

const draw = (points: number[]) =>
  points.reduce((pattern, point, index) => {
    // The first point starts from itself, a way of length 0, and so touches just that point.
    const from = getCentre(points[index - 1] ?? point, SIDE);
    return extendPattern(pattern, from, getCentre(point, SIDE), SIDE);
  }, '');

it.each([
  ['each point once, however often it is passed', [0, 1, 2, 1, 0, 3], '0123'],
  ['those that a quick finger has flown over, in their order', [8, 6, 0], '87630'],
  ['no point that a knight’s move leaves aside', [0, 5, 6], '056'],
  ['the middle of a diagonal', [2, 6], '246'],
])('takes %s', (_, points, pattern) => expect(draw(points)).toBe(pattern));
