/** How opaque the stops of a mask are, from its left to its right. */
export type OpacityFactors = readonly number[];

export interface Masks {
  left: OpacityFactors;
  right: OpacityFactors;
}

export interface ScrollPlace {
  offset: number;
  visibleWidth: number;
  contentWidth: number;
}

/** Within this distance from an end of the row its mask fades, */
const FADE = 10;
/** and within this one it is gone. */
const GONE = 3;

const NONE: OpacityFactors = [];

const reverse = (factors: OpacityFactors): OpacityFactors => [...factors].reverse();

const fade = (factors: OpacityFactors, distance: number): OpacityFactors =>
  distance <= GONE ? NONE : factors.map((factor) => (factor * distance) / FADE);

/** The masks before the first scroll: there is nothing to the left yet. */
export const startMasks = (factors: OpacityFactors): Masks => ({ left: NONE, right: reverse(factors) });

/** The masks at a place of the row; the end that is near changes its own alone. */
export function moveMasks(
  masks: Masks,
  factors: OpacityFactors,
  { offset, visibleWidth, contentWidth }: ScrollPlace,
): Masks {
  const rest = contentWidth - (offset + visibleWidth);
  if (offset <= FADE) return { ...masks, left: fade(factors, offset) };
  if (rest <= FADE) return { ...masks, right: fade(reverse(factors), rest) };
  return { left: factors, right: reverse(factors) };
}
