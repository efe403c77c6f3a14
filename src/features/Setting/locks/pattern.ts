import { color } from '@/ui/style';

export const ATTEMPTS_LIMIT = 5;
export const MIN_POINTS = 4;

export const COLOR_NORMAL = color.t5;
export const COLOR_SUCCESS = color.secondery3;
export const COLOR_ERROR = color.red;

export interface Position {
  x: number;
  y: number;
}

/** The points of the pad, row by row. */
export const POINTS = [0, 1, 2, 3, 4, 5, 6, 7, 8];

/** How near a finger must pass, in parts of the distance between two points. */
const REACH = 0.3;

/** A point's centre on a pad of this side. */
export const getCentre = (point: number, side: number): Position => ({
  x: (((point % 3) + 0.5) * side) / 3,
  y: ((Math.floor(point / 3) + 0.5) * side) / 3,
});

/** Where on the way from one position to the other the point is passed, from 0 to 1; null when it isn't. */
function findPassing(point: number, from: Position, to: Position, side: number): number | null {
  const centre = getCentre(point, side);
  const way = { x: to.x - from.x, y: to.y - from.y };
  const length = way.x ** 2 + way.y ** 2;
  const along = length === 0 ? 0 : ((centre.x - from.x) * way.x + (centre.y - from.y) * way.y) / length;
  const nearest = Math.min(Math.max(along, 0), 1);
  const distance = Math.hypot(from.x + nearest * way.x - centre.x, from.y + nearest * way.y - centre.y);
  return distance <= (REACH * side) / 3 ? nearest : null;
}

/** The point that lies in the middle between two others. */
function findBetween(one: number, other: number): number | null {
  const isInMiddle = (one + other) % 2 === 0 && ((one % 3) + (other % 3)) % 2 === 0;
  return isInMiddle ? (one + other) / 2 : null;
}

function addPoint(pattern: string, point: number): string {
  if (pattern.includes(String(point))) return pattern;
  const between = pattern ? findBetween(Number(pattern.at(-1)), point) : null;
  const isPassedOver = between !== null && !pattern.includes(String(between));
  return `${pattern}${isPassedOver ? between : ''}${point}`;
}

/** The pattern with all points that the finger has passed on its way; none is crossed without being touched. */
export const extendPattern = (pattern: string, from: Position, to: Position, side: number): string =>
  POINTS.flatMap((point) => {
    const passing = findPassing(point, from, to, side);
    return passing === null ? [] : [{ point, passing }];
  })
    .sort((one, other) => one.passing - other.passing)
    .reduce((extended, { point }) => addPoint(extended, point), pattern);
