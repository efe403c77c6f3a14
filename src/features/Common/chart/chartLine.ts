import type { ChartPoint } from './balanceHistory';

/** More points than these would only cost time: a phone isn't wide enough to tell them apart. */
const MOST_POINTS = 150;

/** Every so many-th, up to the last one. */
export function takeEvenly<Item>(items: Item[], most: number): Item[] {
  const step = Math.ceil(items.length / most);
  return items.filter((_, index) => (items.length - 1 - index) % step === 0);
}

interface Place {
  x: number;
  y: number;
}

export interface Area {
  left: number;
  right: number;
  bottom: number;
  height: number;
}

/** Each point with its place on the line, which leaves some room below and above. */
export function placePoints(kData: ChartPoint[], { left, right, bottom, height }: Area) {
  const points = takeEvenly(kData, MOST_POINTS);
  const values = points.map(({ value }) => value);
  const [least, most] = [Math.min(...values), Math.max(...values)];
  const room = (most - least || Math.abs(most) || 1) * 0.1;
  const lowest = least - room;
  const range = most + room - lowest;
  const spacing = (right - left) / (points.length - 1);
  return points.map((point, index) => ({
    ...point,
    x: left + spacing * index,
    y: bottom - (height * (point.value - lowest)) / range,
  }));
}

/** The part of the way between its neighbours that the line keeps to at a point. */
const SMOOTHNESS = 0.2;

/** A smooth line through all places, as an SVG path. */
export function drawLine(places: Place[]): string {
  const bends = places.map((place, index) => {
    const { x, y } = places[index - 1] ?? place;
    const next = places[index + 1] ?? place;
    return { ...place, byX: (next.x - x) * SMOOTHNESS, byY: (next.y - y) * SMOOTHNESS };
  });
  let path = '';
  let from: (typeof bends)[number] | undefined;
  for (const to of bends) {
    path += from
      ? `C${from.x + from.byX},${from.y + from.byY} ${to.x - to.byX},${to.y - to.byY} ${to.x},${to.y}`
      : `M${to.x},${to.y}`;
    from = to;
  }
  return path;
}
