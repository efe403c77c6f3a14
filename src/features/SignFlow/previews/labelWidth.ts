export const MIN_LABEL_WIDTH = 55;
export const MAX_LABEL_WIDTH = 90;

const POINTS_PER_CHARACTER = 1.5;

const countCharacters = (text: string) =>
  [...text.split('')].reduce((count, character) => count + (character.charCodeAt(0) > 255 ? 2 : 1), 0);

/** The width of a preview's label column, in design points. */
export function getLabelWidth(labels: readonly string[]): number {
  const longest = Math.max(...labels.map(countCharacters));
  return Math.min(Math.max(longest, MIN_LABEL_WIDTH), MAX_LABEL_WIDTH) * POINTS_PER_CHARACTER;
}
