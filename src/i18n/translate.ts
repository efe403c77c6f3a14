import { BUILD_ENV, ENV } from '@/base/buildConfig';
import { setPageLanguage } from '@/platform/pageLanguage';
import { setTextSource } from '@/platform/texts';
import type english from './locales/translations/en-US.json';
import { type TranslationTable, translationRegistry } from './registry';

/** The name of a text. */
export type TextKey = keyof (typeof english)['default'];

export type TranslationOptions = Record<string, unknown>;

export function installTranslation(locale: string, translation: TranslationTable): void {
  translationRegistry.locale = locale;
  translationRegistry.translations = { [locale]: translation };
  setPageLanguage(locale);
}

/** Marks a missing text in builds that are not for users. */
export const missingPrefixSymbol = BUILD_ENV === ENV.PRODUCTION ? '' : '◇';

const wordsOf = (key: string) => key.replaceAll('_', ' ');
export const missingTranslation = (key: string): string => `${missingPrefixSymbol} ${wordsOf(key)}`;

function lookUp(key: string): string | undefined {
  const text = translationRegistry.translations[translationRegistry.locale]?.[key];
  return typeof text === 'string' && text ? text : undefined;
}

/** Whether there is a text for what only the running app knows. */
export const hasTranslation = (key: unknown): key is TextKey => lookUp(String(key)) !== undefined;

function fill(text: string, options: TranslationOptions): string {
  return text.replace(/\{\{\s*(\w+)\s*\}\}/g, (_, name: string) => String(options[name] ?? ''));
}

/** The text of the key in the app's language, with each {{name}} filled from the options. */
export function t(key: TextKey, options: TranslationOptions = {}): string {
  const name = String(key);
  const text = lookUp(name);
  if (text === undefined) return missingTranslation(name);
  if (!/[a-z_$]/.test(name)) return name;
  try {
    return fill(text, options);
  } catch {
    return name;
  }
}

/** In which words connections fail, those of Android and of the hardware wallet among them: people read these texts in their place. */
const connectionFailures: [words: RegExp, key: TextKey][] = [
  [
    /^Network Error$|^Unable to resolve host |^Failed to connect to |^error trying to connect: /,
    'network_error',
  ],
  [/^timeout of \d+ms exceeded$|^CONNECTION TIMEOUT:/, 'connection_timeout'],
  [/^CONNECTION ERROR:/, 'invalid_connection'],
];

/** As `t`, for texts that may be no keys: a missing key gives its words without the marker. */
export function tt(key: unknown, options?: TranslationOptions): string {
  const text = String(key);
  const name = connectionFailures.find(([words]) => words.test(text))?.[1] ?? text;
  return hasTranslation(name) ? t(name, options) : wordsOf(text);
}

setTextSource(t);
