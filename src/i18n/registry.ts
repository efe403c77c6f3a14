/** Texts by their keys. */
export type TranslationTable = Record<string, string>;

/** The table in use; it holds the current language alone. */
export const translationRegistry: { locale: string; translations: Record<string, TranslationTable> } = {
  locale: '',
  translations: {},
};
