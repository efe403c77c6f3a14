export const MODAL_CONSTANTS = {
  /** Points of a sheet, from its top edge, in which a swipe may start. */
  GESTURE_OFFSET: 115,
  CARD_RADIUS: 10,
  STACK_NAME: 'NavModalStack',
} as const;
