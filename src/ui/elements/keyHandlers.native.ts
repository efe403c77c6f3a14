/** Props that act on keys; a phone has none that matter here. */
export const keyHandlers = (_actions: Record<string, () => void>): object => ({});
