/** The Enter key in a field confirms. */
export const useEnterKey = (onEnter: () => void) => onEnter;
