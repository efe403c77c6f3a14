/*
 * Pins how device language tags fold into the app's locale codes, and those in turn into
 * dictionary codes and currencies.
 */
import { expect, it } from 'vitest';
import {
  AVAILABLE_LOCALES,
  convertToAppLocale,
  convertToCrowdinLocale,
  getDefaultCurrency,
} from '@/i18n/locales';

// For Chinese the region outranks the script, so zh-Hans-HK still counts as Hong Kong. ZH-CN lands
// in English because the plain zh rule is case-sensitive.
it.each([
  ['zh-Hant-HK', 'zh-TW', ['zh-HK', 'zh_HK', 'zh-hk', 'zh-HKG', 'zh-Hans-HK']],
  ['zh-Hant-TW', 'zh-TW', ['zh_TW', 'zh-TW', 'zh-Hant-TW']],
  ['zh-Hant-US', 'zh-TW', ['zh-MO', 'zh-Hant', 'zh-CHT', 'zh-Hant-CN']],
  ['zh-CN', 'zh-CN', ['zh', 'zh-SG', 'zh-Hans-CN', 'zh_CN']],
  ['en-US', 'en-US', ['ZH-CN', 'en-GB', 'en_US', 'en', 'pt-BR', '', 'EN-us']],
  ['de-DE', 'de-DE', ['de-AT']],
  ['fr-FR', 'fr-FR', ['fr_CA']],
  ['es-ES', 'es-ES', ['es-419']],
  ['ja-JP', 'ja-JP', ['ja']],
])('%s serves its tags from the dictionary %s', (appLocale, dictionary, tags) => {
  expect(tags.map(convertToAppLocale)).toEqual(tags.map(() => appLocale));
  expect(tags.map(convertToCrowdinLocale)).toEqual(tags.map(() => dictionary));
});

it('keeps the codes of the app and knows their currencies', () => {
  const codes = AVAILABLE_LOCALES.map(({ code }) => code);
  expect(codes.map(convertToAppLocale)).toEqual(codes);
  // zh-MO takes TWD from the general traditional entry, and the unlisted pt-BR takes USD from
  // English.
  expect(['zh-HK', 'zh-MO', 'fr_CA', 'pt-BR'].map(getDefaultCurrency)).toEqual(['HKD', 'TWD', 'EUR', 'USD']);
});
