/*
 * Draws QR codes made by the `qrcode` package into plain pixel arrays and checks that the decoder
 * gives the same text back, and null within a bounded time where there is no code.
 */
import { create } from 'qrcode';
import { expect, test } from 'vitest';
import { decodePicture } from './codeDecoder';

const MARGIN = 4;

function draw(text: string, scale: number, paper: number, ink: number) {
  const { modules } = create(text, { errorCorrectionLevel: 'M' });
  const side = (modules.size + 2 * MARGIN) * scale;
  const data = new Uint8ClampedArray(side * side * 4).fill(255);
  for (let pixel = 0; pixel < side * side; pixel++) {
    // At a scale of 4 the pixels 0 to 15 of a line fall into the margin, as columns -4 to -1, and
    // pixel 16 begins column 0.
    const column = Math.floor((pixel % side) / scale) - MARGIN;
    const row = Math.floor(pixel / side / scale) - MARGIN;
    const inside = Math.min(row, column) >= 0 && Math.max(row, column) < modules.size;
    // Fills red, green and blue; the fourth byte keeps its 255, fully opaque.
    data.fill(inside && modules.get(row, column) ? ink : paper, pixel * 4, pixel * 4 + 3);
  }
  return { data, width: side, height: side };
}

test('reads codes on light and dark paper, and nothing from a blank picture', () => {
  const uri = 'ethereum:0x52908400098527886E0F7030069857D2E4169EE7@1?value=1.5e18';
  expect(decodePicture(draw(uri, 4, 255, 0))).toBe(uri);
  expect(decodePicture(draw('地址 ä', 5, 20, 230))).toBe('地址 ä');
  expect(
    decodePicture({ data: new Uint8ClampedArray(40_000).fill(255), width: 100, height: 100 }),
  ).toBeNull();
});

test('a picture of noise does not stop the app', () => {
  // A fixed seed gives the same noise in each run.
  let seed = 1;
  const data = Uint8ClampedArray.from({ length: 1000 * 1000 * 4 }, () => {
    seed = (seed * 48_271) % 2_147_483_647;
    return seed & 255;
  });
  const start = performance.now();
  expect(decodePicture({ data, width: 1000, height: 1000 })).toBeNull();
  expect(performance.now() - start).toBeLessThan(3000);
});
