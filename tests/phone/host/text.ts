/** About how much room the phones' fonts take. */
import type { Props } from '../protocol';

interface Run {
  text: string;
  fontSize: number;
  lineHeight?: number;
}

const FONT_SIZE = 14;

const numberOf = (value: unknown, other: number | undefined) => (typeof value === 'number' ? value : other);

interface Part {
  name: string;
  props: Props;
}

export function readRuns<Node extends Part>(
  node: Node,
  childrenOf: (node: Node) => Node[],
  around: Props = {},
): Run[] {
  const { name, props } = node;
  const fontSize = numberOf(props.fontSize, numberOf(around.fontSize, FONT_SIZE)) ?? FONT_SIZE;
  const lineHeight = numberOf(props.lineHeight, numberOf(around.lineHeight, undefined));
  if (name === 'RCTRawText') return [{ text: String(props.text ?? ''), fontSize, lineHeight }];
  return childrenOf(node).flatMap((child) => readRuns(child, childrenOf, { fontSize, lineHeight }));
}

function widthOfSign(sign: string, fontSize: number): number {
  if (sign === '\n') return 0;
  if (sign >= 'ᄀ') return fontSize;
  if (/[ijl.,:;'|! ]/.test(sign)) return fontSize * 0.28;
  if (/[mwMW@]/.test(sign)) return fontSize * 0.85;
  return fontSize * (/[A-Z]/.test(sign) ? 0.65 : 0.53);
}

const widthOf = (word: string, fontSize: number): number =>
  [...word].reduce((sum, sign) => sum + widthOfSign(sign, fontSize), 0);

export function measureText(
  runs: Run[],
  room: number,
  mostLines?: number,
): { width: number; height: number } {
  let [x, widest, lines, tallest] = [0, 0, 1, 0];
  for (const { text, fontSize, lineHeight = fontSize * 1.2 } of runs) {
    tallest = Math.max(tallest, lineHeight);
    for (const word of text.split(/(?<=[\s​])/)) {
      const width = widthOf(word, fontSize);
      if (x > 0 && x + width > room + 0.5) {
        lines += 1;
        x = 0;
      }
      x += width;
      if (width > room) {
        lines += Math.floor(x / room);
        widest = room;
        x %= room;
      }
      widest = Math.max(widest, x);
      if (word.endsWith('\n')) {
        lines += 1;
        x = 0;
      }
    }
  }
  const shown = mostLines ? Math.min(lines, mostLines) : lines;
  return { width: Math.ceil(Math.min(widest, room)), height: Math.ceil(shown * tallest) };
}

/** Of languages that break between words. Addresses and codes may break anywhere. */
const WORD = /(?<![^\s(])[\p{Script=Latin}\p{Script=Cyrillic}]{3,}(?![^\s).,:;!?])/gu;
const ROUNDING = 2;

/** A word that has to break, since it is wider than the room for the text. */
export const findBrokenWord = (runs: Run[], room: number): string | undefined =>
  runs
    .flatMap(({ text, fontSize }) =>
      [...text.matchAll(WORD)].filter(([word]) => widthOf(word, fontSize) > room + ROUNDING),
    )
    .at(0)?.[0];
