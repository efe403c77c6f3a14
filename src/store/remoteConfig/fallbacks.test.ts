import { expect, test, vi } from 'vitest';
import { BUILT_IN_TRANSLATIONS } from '@/i18n/locales';
import { CAIP2Rule, ConfigMatcher, FallbackRule, NamespaceRule } from '@/services/remoteConfig/configMatcher';
import type { RootState } from '@/store/state';
import { storeAccessor } from '@/store/storeAccessor';
import {
  getDefaultQuandrelTermMetadata,
  getDefaultVelmoraTermMetadata,
  getDefaultVelmoraTermsHTML,
  staticConfigByEnv,
} from './fallbacks';
import { getTermLocaleByAppLocale } from './termsLocale';

const device = vi.hoisted(() => ({ locale: 'en-US' }));
vi.mock('@/i18n/locales', async (load) => ({
  ...(await load<object>()),
  getDefaultLocale: () => device.locale,
}));

test.each([
  ['en-US', 'zh-CN', '2.4.59', 'en', 'zh-cn'],
  ['zh-TW', 'en-US', '2.4.1', 'zh-CN', 'en-us'],
  ['fr-FR', 'fr-FR', '2.4.59', 'en', 'en-us'],
])('a device in %s used in %s gets terms %s in %s, later ones in %s', (...texts) => {
  const [deviceLocale, appLocale, version, language, termsLocale] = texts;
  device.locale = deviceLocale;
  storeAccessor.getState = () =>
    ({ db: {}, localData: {}, device: { settings: { locale: appLocale } } }) as unknown as RootState;
  expect(getDefaultVelmoraTermMetadata()).toMatchObject({ name: 'velmora', version });
  expect(getDefaultVelmoraTermsHTML()).toContain(`<html lang="${language}">`);
  expect(getTermLocaleByAppLocale()).toBe(termsLocale);
  expect(getDefaultQuandrelTermMetadata().version).toBe('1.0.1');
});

test('of the rules the first that finds an entry decides', () => {
  const config = { 'eip155:1': ['mainnet'], eip155: ['evm'], '*': ['any'] };
  const parse = (caip2?: string, isMatchUnique = true) =>
    new ConfigMatcher({ isMatchUnique }, [CAIP2Rule, NamespaceRule, FallbackRule], {
      network: { caip2 },
    }).parse(config);
  expect([parse('eip155:1'), parse('eip155:10'), parse('fil:f'), parse()]).toEqual([
    ['mainnet'],
    ['evm'],
    ['any'],
    ['any'],
  ]);
  expect(parse('eip155:10', false)).toEqual(['evm', 'any']);
});

test('every text that the built-in values name exists', () => {
  for (const set of Object.values(staticConfigByEnv)) {
    const keys = [
      ...Object.values(set.OStaticCaipFunctionBars2).flatMap((items) => items.map(({ text }) => text)),
      set.OStaticQuandrelConfigs.entryI18n,
    ];
    expect(keys.filter((key) => !(key in BUILT_IN_TRANSLATIONS['en-US']))).toEqual([]);
  }
});
