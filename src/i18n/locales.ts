import { getDeviceLocale } from '@/base/device';
import enUS from '@/i18n/locales/translations/en-US.json';
import type { TranslationTable } from '@/i18n/registry';

const loaders = {
  'de-DE': () => import('@/i18n/locales/translations/de-DE.json'),
  'en-US': async () => ({ default: enUS }),
  'es-ES': () => import('@/i18n/locales/translations/es-ES.json'),
  'fr-FR': () => import('@/i18n/locales/translations/fr-FR.json'),
  'ja-JP': () => import('@/i18n/locales/translations/ja-JP.json'),
  'ko-KR': () => import('@/i18n/locales/translations/ko-KR.json'),
  'ru-RU': () => import('@/i18n/locales/translations/ru-RU.json'),
  'vi-VN': () => import('@/i18n/locales/translations/vi-VN.json'),
  'zh-CN': () => import('@/i18n/locales/translations/zh-CN.json'),
  'zh-TW': () => import('@/i18n/locales/translations/zh-TW.json'),
};

export type DictionaryCode = keyof typeof loaders;

/** The dictionaries built into the app, by dictionary code; all but English are there once they were asked for. */
export const BUILT_IN_TRANSLATIONS: Partial<Record<DictionaryCode, TranslationTable>> &
  Record<'en-US', TranslationTable> = { 'en-US': enUS.default };

/** A language that the user can choose, with the currency chosen along with it. */
export interface LocaleObj {
  name: string;
  code: string;
  currency: string;
}

const ENGLISH: LocaleObj = { name: 'English', code: 'en-US', currency: 'USD' };

/** In the order of the language list. */
export const AVAILABLE_LOCALES: LocaleObj[] = [
  { name: '简体中文', code: 'zh-CN', currency: 'USD' },
  ENGLISH,
  { name: '繁体中文', code: 'zh-Hant-US', currency: 'TWD' },
  { name: '繁体中文（香港）', code: 'zh-Hant-HK', currency: 'HKD' },
  { name: '繁体中文（台湾）', code: 'zh-Hant-TW', currency: 'TWD' },
  { name: 'Pусский', code: 'ru-RU', currency: 'RUB' },
  { name: 'Deutsch', code: 'de-DE', currency: 'EUR' },
  { name: '日本語', code: 'ja-JP', currency: 'JPY' },
  { name: '한국어', code: 'ko-KR', currency: 'KRW' },
  { name: 'Français', code: 'fr-FR', currency: 'EUR' },
  { name: 'Español', code: 'es-ES', currency: 'EUR' },
  { name: 'Tiếng Việt', code: 'vi-VN', currency: 'VND' },
];

const chineseRules: [RegExp, string][] = [
  [/^zh[-_]([a-z]+[-_])?hk/i, 'zh-Hant-HK'],
  [/^zh[-_]([a-z]+[-_])?tw/i, 'zh-Hant-TW'],
  [/^zh[-_]([a-z]+[-_])?(mo|hant|cht)/i, 'zh-Hant-US'],
  [/^zh/, 'zh-CN'],
];

/** The app locale code for a device locale, a language tag or any code of the app itself. */
export function convertToAppLocale(tag: string): string {
  const chinese = chineseRules.find(([pattern]) => pattern.test(tag));
  if (chinese) return chinese[1];
  const [language] = tag.split(/[-_]/, 1);
  return (AVAILABLE_LOCALES.find(({ code }) => code.slice(0, 2) === language) ?? ENGLISH).code;
}

/** The code of the dictionary that serves a locale: the three traditional Chinese ones share theirs. */
export function convertToCrowdinLocale(tag: string): DictionaryCode {
  const code = convertToAppLocale(tag);
  return (code.startsWith('zh-Hant-') ? 'zh-TW' : code) as DictionaryCode;
}

export const getDefaultLocale = (): string => convertToAppLocale(getDeviceLocale());

/** The built-in texts for a locale, which the start has loaded for that of the device. */
export const getDefaultTranslation = (locale: string): TranslationTable =>
  BUILT_IN_TRANSLATIONS[convertToCrowdinLocale(locale)] ?? BUILT_IN_TRANSLATIONS['en-US'];

export async function loadDefaultTranslation(locale: string): Promise<TranslationTable> {
  const code = convertToCrowdinLocale(locale);
  BUILT_IN_TRANSLATIONS[code] ??= (await loaders[code]()).default.default;
  return getDefaultTranslation(locale);
}

/** Where a dictionary came from. */
export interface DistributionInfo {
  branchName: string;
  distributionHash: string;
  locale: string;
  timestamp: string;
}

export const getDefaultDistributionInfo = (locale: string): DistributionInfo => ({
  branchName: '',
  distributionHash: 'static',
  locale,
  timestamp: '',
});

export function getAvailableLocaleObj(tag: string): LocaleObj {
  const appLocale = convertToAppLocale(tag);
  return AVAILABLE_LOCALES.find(({ code }) => code === appLocale) ?? ENGLISH;
}

export const getDefaultCurrency = (tag: string): string => getAvailableLocaleObj(tag).currency;
