/** On a phone the keyboard's return key only closes the keyboard. */
export const useEnterKey = (_onEnter: () => void): undefined => undefined;
