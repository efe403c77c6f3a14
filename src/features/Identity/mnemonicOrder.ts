import { randomBytes } from '@/platform/randomBytes';

export interface PickedWord {
  value: string;
  /** The place of its option among the shuffled words. */
  index: number;
}

const RANGE = 2 ** 32;

/** A whole number below the limit, each as likely as the others. */
function randomBelow(limit: number): number {
  const fair = RANGE - (RANGE % limit);
  for (;;) {
    const bytes = randomBytes(4);
    const number = new DataView(bytes.buffer, bytes.byteOffset, 4).getUint32(0);
    if (number < fair) return number % limit;
  }
}

/** The list in a random order (Fisher-Yates). */
export function shuffle<Item>(list: readonly Item[]): Item[] {
  const shuffled = [...list];
  for (let last = shuffled.length - 1; last > 0; last -= 1) {
    const other = randomBelow(last + 1);
    [shuffled[last], shuffled[other]] = [shuffled[other] as Item, shuffled[last] as Item];
  }
  return shuffled;
}

/** The first place at which the picked words differ from the phrase; -1 when they agree. */
export const findWrongPick = (picked: readonly PickedWord[], words: readonly string[]): number =>
  picked.findIndex(({ value }, place) => value !== words[place]);
