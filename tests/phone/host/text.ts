/** About how much room the phones' fonts take. */
import type { Props } from '../protocol';
import type { PlacedNode } from './layout';

interface Run {
  text: string;
  fontSize: number;
  lineHeight?: number;
}

const FONT_SIZE = 14;

const numberOf = (value: unknown, other: number | undefined) => (typeof value === 'number' ? value : other);

export function readRuns(
  { name, props, children }: PlacedNode,
  find: (id: number) => PlacedNode,
  around: Props = {},
): Run[] {
  const fontSize = numberOf(props.fontSize, numberOf(around.fontSize, FONT_SIZE)) ?? FONT_SIZE;
  const lineHeight = numberOf(props.lineHeight, numberOf(around.lineHeight, undefined));
  if (name === 'RCTRawText') return [{ text: String(props.text ?? ''), fontSize, lineHeight }];
  return children.flatMap((id) => readRuns(find(id), find, { fontSize, lineHeight }));
}

function widthOf(sign: string, fontSize: number): number {
  if (sign === '\n') return 0;
  if (sign >= 'ᄀ') return fontSize;
  if (/[ijl.,:;'|! ]/.test(sign)) return fontSize * 0.28;
  if (/[mwMW@]/.test(sign)) return fontSize * 0.85;
  return fontSize * (/[A-Z]/.test(sign) ? 0.65 : 0.53);
}

export function measureText(
  runs: Run[],
  room: number,
  mostLines?: number,
): { width: number; height: number } {
  let [x, widest, lines, tallest] = [0, 0, 1, 0];
  for (const { text, fontSize, lineHeight = fontSize * 1.2 } of runs) {
    tallest = Math.max(tallest, lineHeight);
    for (const word of text.split(/(?<=[\s​])/)) {
      const width = [...word].reduce((sum, sign) => sum + widthOf(sign, fontSize), 0);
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
