/** Phones have no such key; the listener is never called. */
export const addEscapeListener =
  (_listener: () => void): (() => void) =>
  () => {};
