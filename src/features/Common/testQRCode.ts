import { screen } from '@testing-library/react';
import { decodePicture } from '@/platform/codeDecoder';

const MARGIN = 4;
const SCALE = 4;

/** Reads the first QR code on the screen as a camera does; empty when it can't be read. */
export function readQRCode(): string {
  const svg = screen.getAllByRole('img', { name: 'qrcode' })[0]?.querySelector('svg');
  const cells = Number(svg?.getAttribute('viewBox')?.split(' ')[2]);
  const side = (cells + 2 * MARGIN) * SCALE;
  const pixels = new Uint8ClampedArray(side * side * 4).fill(255);
  const path = svg?.querySelector('path')?.getAttribute('d') ?? '';
  for (const [, left, top, length] of path.matchAll(/M(\d+) (\d+)h(\d+)/g)) {
    for (let row = 0; row < SCALE; row += 1) {
      const start = ((Number(top) + MARGIN) * SCALE + row) * side + (Number(left) + MARGIN) * SCALE;
      for (let dot = start; dot < start + Number(length) * SCALE; dot += 1) {
        pixels.fill(0, dot * 4, dot * 4 + 3);
      }
    }
  }
  return decodePicture({ data: pixels, width: side, height: side }) ?? '';
}
