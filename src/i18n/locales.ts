import { getDeviceLocale } from '@/app/base/device';
import deDE from '@/i18n/locales/translations/de-DE.json';
import enUS from '@/i18n/locales/translations/en-US.json';
import esES from '@/i18n/locales/translations/es-ES.json';
import frFR from '@/i18n/locales/translations/fr-FR.json';
import jaJP from '@/i18n/locales/translations/ja-JP.json';
import koKR from '@/i18n/locales/translations/ko-KR.json';
import ruRU from '@/i18n/locales/translations/ru-RU.json';
import viVN from '@/i18n/locales/translations/vi-VN.json';
import zhCN from '@/i18n/locales/translations/zh-CN.json';
import zhTW from '@/i18n/locales/translations/zh-TW.json';
import type { TranslationTable } from '@/i18n/translate';

/** The dictionaries built into the app, by dictionary code. */
export const BUILT_IN_TRANSLATIONS = {
  'de-DE': deDE.default as TranslationTable,
  'en-US': enUS.default as TranslationTable,
  'es-ES': esES.default as TranslationTable,
  'fr-FR': frFR.default as TranslationTable,
  'ja-JP': jaJP.default as TranslationTable,
  'ko-KR': koKR.default as TranslationTable,
  'ru-RU': ruRU.default as TranslationTable,
  'vi-VN': viVN.default as TranslationTable,
  'zh-CN': zhCN.default as TranslationTable,
  'zh-TW': zhTW.default as TranslationTable,
};

export type DictionaryCode = keyof typeof BUILT_IN_TRANSLATIONS;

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

export const getDefaultTranslation = (locale: string): TranslationTable =>
  BUILT_IN_TRANSLATIONS[convertToCrowdinLocale(locale)];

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
