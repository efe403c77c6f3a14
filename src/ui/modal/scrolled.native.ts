/** A phone's scroll views take the touch themselves. */
export const isScrolledDown = (_target: unknown): boolean => false;
