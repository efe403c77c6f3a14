/*
 * Checks lookup, filling and fallbacks of the translation functions against a small table of
 * texts. Each test loads the modules anew through `load`, since the marker for missing texts is
 * worked out once, at import.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';

beforeEach(() => vi.resetModules());
afterEach(() => vi.unstubAllEnvs());

async function load(environment: string) {
  vi.stubEnv('EXPO_PUBLIC_BUILD_ENV', environment);
  // Must come after the reset and before translate is imported, so that both use this same
  // registry instance.
  const { translationRegistry } = await import('@/i18n/registry');
  translationRegistry.locale = 'en-US';
  translationRegistry.translations = {
    'en-US': {
      OK: 'okay',
      '404': 'gone',
      connection_timeout: 'Too slow',
      $name_$noun: '{{name}}, {{name}} & {{ count }}?',
      empty: '',
    },
  };
  return import('@/i18n/translate');
}

it('fills placeholders and leaves keys without words as they are', async () => {
  const { t, tt } = await load('PRODUCTION');
  // `$&` has to come out literally, which a plain replacement string would not do; the 0 must not
  // be taken for a missing value.
  expect(t('$name_$noun', { name: '$&', count: 0, unused: 1 })).toBe('$&, $& & 0?');
  // OK and 404 have texts in the table, yet a key without lower-case letters, `_` or `$` is shown
  // as it is.
  expect([tt('OK'), tt(404), tt('$name_$noun', { name: 'a', count: 1 })]).toEqual(['OK', '404', 'a, a & 1?']);
  expect(tt('timeout of 10000ms exceeded')).toBe('Too slow');
  const unprintable = {
    toString: () => {
      throw new Error('broken');
    },
  };
  expect(t('$name_$noun', { name: unprintable })).toBe('$name_$noun');
});

it.each([
  ['PRODUCTION', ' network request failed', ' transfer $symbol'],
  ['STAGING', '◇ network request failed', '◇ transfer $symbol'],
])('shows missing texts in %s by the words of their keys', async (environment, marked, other) => {
  const { t, tt, hasTranslation } = await load(environment);
  expect([t('network_request_failed'), t('transfer_$symbol'), tt('network_request_failed')]).toEqual([
    marked,
    other,
    'network request failed',
  ]);
  // @ts-expect-error: the compiler knows every text
  expect(t('transfer_$symbl')).toContain(' transfer $symbl');
  // An empty text counts as missing, and `constructor` finds only an inherited function, not a
  // string.
  expect([hasTranslation('empty'), hasTranslation('constructor'), hasTranslation('$name_$noun')]).toEqual([
    false,
    false,
    true,
  ]);
});
