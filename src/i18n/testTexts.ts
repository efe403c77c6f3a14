import english from './locales/translations/en-US.json';
import { type TranslationTable, translationRegistry } from './registry';

const texts: TranslationTable = english.default;

const show = (table: TranslationTable) => {
  Object.assign(translationRegistry, { locale: 'en-US', translations: { 'en-US': table } });
};

const echo = (key: string, text: string) => [key, ...(text.match(/\{\{.*?\}\}/g) ?? [])].join(' ');

/** In place of the real ones, in every test: each text is its key, followed by what fills it. */
export const showKeys = (): void =>
  show(Object.fromEntries(Object.entries(texts).map(([key, text]) => [key, echo(key, text)])));

export const showEnglish = (): void => show(texts);
