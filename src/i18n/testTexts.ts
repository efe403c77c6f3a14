/** In place of the real ones: each text is its key. */
export const t = (key: string): string => key;
export const tt = t;
export const hasTranslation = (): boolean => false;
