/** Pictures of the screen show no more than the codes on it: that is what one phone holds before another. */
import { decodeQR } from 'qr/decode.js';
import type { View } from './screen';

const pathsIn = (view: View): string[] => [
  ...(typeof view.props.d === 'string' ? [view.props.d] : []),
  ...view.children.flatMap(pathsIn),
];

export const drawPicture = (...views: View[]): Buffer => Buffer.from(views.flatMap(pathsIn).join('\n'));

/** Dots a cell, and the white around the code in cells. */
const SCALE = 4;
const MARGIN = 4;

/** The dark cells of a code are drawn as bars: "M3 0h7v1h-7z" is seven cells in the first row. */
const BAR = /M(\d+) (\d+)h(\d+)v1h-\d+z/g;

export function readCode(picture: Buffer): string {
  const path = picture
    .toString()
    .split('\n')
    .find((one) => one.replace(BAR, '') === '');
  if (!path) throw new Error('The picture shows no code.');
  const bars = [...path.matchAll(BAR)].map(([, ...numbers]) => numbers.map(Number));
  const size = Math.max(...bars.map(([x = 0, , length = 0]) => x + length)) + 2 * MARGIN;
  const side = size * SCALE;
  const data = new Uint8Array(side * side * 3).fill(255);
  for (const [x = 0, y = 0, length = 0] of bars)
    for (let row = 0; row < SCALE; row += 1) {
      const start = ((y + MARGIN) * SCALE + row) * side + (x + MARGIN) * SCALE;
      data.fill(0, start * 3, (start + length * SCALE) * 3);
    }
  return decodeQR({ data, width: side, height: side });
}
