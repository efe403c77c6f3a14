import { decodeQR } from 'qr/decode.js';

export interface Picture {
  /** Four bytes a pixel: red, green, blue, opacity. */
  data: Uint8ClampedArray;
  width: number;
  height: number;
}

/** In milliseconds; a picture that is made to be hard must not stop the app. */
const TIME_LIMIT = 100;

/** The text of the QR code in the picture; null when there is none. */
export function decodePicture(picture: Picture): string | null {
  try {
    return decodeQR(picture, { timeLimit: TIME_LIMIT }) || null;
  } catch {
    // How the library tells that it has found none.
    return null;
  }
}
