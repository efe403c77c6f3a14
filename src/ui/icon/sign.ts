/** The app's sign, on a grid of 64 points: a V on a shaded ground. */
export const SIGN_SIZE = 64;

export const signGround = (radius: number) =>
  '<defs><linearGradient id="g" x1="0" y1="0" x2="1" y2="1"><stop offset="0" stop-color="#25AFE6"/><stop offset="1" stop-color="#0779C9"/></linearGradient></defs>' +
  `<rect width="64" height="64" rx="${radius}" fill="url(#g)"/>`;

export const SIGN_LETTER =
  '<path d="M17 20l15 27 15-27" fill="none" stroke="#fff" stroke-width="6.5" stroke-linecap="round" stroke-linejoin="round"/>';
