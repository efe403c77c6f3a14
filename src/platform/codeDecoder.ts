import jsQR from 'jsqr';

export interface Picture {
  /** Four bytes a pixel: red, green, blue, opacity. */
  data: Uint8ClampedArray;
  width: number;
  height: number;
}

/** The text of the QR code in the picture; null when there is none. */
export const decodePicture = ({ data, width, height }: Picture): string | null =>
  jsQR(data, width, height, { inversionAttempts: 'attemptBoth' })?.data || null;
