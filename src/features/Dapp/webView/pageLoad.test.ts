import { beforeEach, expect, test, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import { KEYS, storage } from '@/base/storage';
import { setLocale } from '@/store/deviceActions';
import { dispatch } from '@/store/storeAccessor';
import { getHeaders, getUrlWithAdditionalParams } from './pageLoad';
import { getRiskLevelFromURL, shouldLoadWithRequest } from './risk';

vi.mock('@/store/localData/ownSites', () => ({
  isSelfSite: (url: string) => new URL(url).hostname === 'own.example',
}));
vi.mock('@/store/dapps/dappSelectors', () => ({
  selectBlacklist: () => ({
    'Bad.example': 'BLOCK',
    'odd.example': 'WARNING',
    'app.odd.example': 'BLOCK',
    'bad.localhost': 'BLOCK',
  }),
}));

beforeEach(() => void startStore());

test.each([
  ['en-US', 'en-US,en;q=0.9,zh-CN;q=0.8,zh;q=0.7,*;q=0.6'],
  ['ja-JP', 'ja-JP,ja;q=0.9,en-US;q=0.8,en;q=0.7,zh-CN;q=0.6,zh;q=0.5,*;q=0.4'],
  ['zh-Hant-TW', 'zh-Hant-TW,zh;q=0.9,en-US;q=0.8,en;q=0.7,*;q=0.6'],
])('a page hears of the languages of %s', async (locale, languages) => {
  dispatch(setLocale(locale));
  expect(await getHeaders()).toMatchObject({ 'accept-language': languages });
});

test('one load goes past the caches after these were cleared', async () => {
  await storage.setItem(KEYS.WEBVIEW_CACHE_CLEAR_NEXT, '1');
  expect(await getHeaders()).toMatchObject({ 'Cache-Control': 'no-store' });
  expect(await getHeaders()).not.toHaveProperty('Cache-Control');
});

test.each([
  ['https://own.example/#top', false, 'https://own.example/?locale=en-US&utm_source=velmora#top'],
  ['https://dex.example/?utm_source=x', false, 'https://dex.example/?utm_source=x'],
  ['https://dex.example/', true, 'https://dex.example/?locale=en-US&utm_source=velmora'],
  ['https://dex.example/a.PDF', true, 'https://dex.example/a.PDF'],
  // Escapes that aren't any keep no page from opening, and what they escape stays a value.
  ['https://dex.example/?q=100%', false, 'https://dex.example/?q=100%25&utm_source=velmora'],
  ['https://dex.example/?q=a%26b', false, 'https://dex.example/?q=a%26b&utm_source=velmora'],
])('%s is loaded with what belongs to it', (address, addLocale, loaded) => {
  expect(getUrlWithAdditionalParams(address, addLocale)).toBe(loaded);
});

test.each([
  ['https://bad.example/', 'BLOCK'],
  ['https://pay.BAD.example./', 'BLOCK'],
  ['https:///b%61d.example/', 'BLOCK'],
  ['https://notbad.example/', undefined],
  ['https://app.odd.example/', 'WARNING'],
  ['http://shop.example/', 'NO_HTTPS'],
  ['HTTP://shop.example/', 'NO_HTTPS'],
  ['http://localhost:4600/', undefined],
  ['http://shop.LOCALHOST/', undefined],
  ['http://127.0.0.1/', undefined],
  ['http://[::1]:80/', undefined],
  ['http://bad.localhost/', 'BLOCK'],
  // Others can own names that only look like this device.
  ['http://localhost.example/', 'NO_HTTPS'],
  ['http://mylocalhost/', 'NO_HTTPS'],
  ['http://127.0.0.1.example/', 'NO_HTTPS'],
  ['http://localhost@shop.example/', 'NO_HTTPS'],
  ['http://192.168.0.1/', 'NO_HTTPS'],
])('%s has the risk %s', (url, risk) => {
  expect(getRiskLevelFromURL(url)).toBe(risk);
});

test('a page leads to no blocked site and to no file, and the user hears why', () => {
  const urls = ['https://bad.example/', 'FILE:///data', 'http://shop.example/', 'https://odd.example/'];
  const showInfo = vi.fn();
  expect(urls.map((url) => shouldLoadWithRequest({ url }, showInfo))).toEqual([false, false, true, true]);
  expect(showInfo).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('https://bad.example '));
});
