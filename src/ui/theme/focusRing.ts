/** Draws the ring of the keyboard's focus inside a row: outside it the neighbours or a rounded corner cut it off. */
export const innerFocusRing = { outlineOffset: -3 } as const;
