/*
 * Checks the requests of the client, the reading and making of links, and the height reader. The
 * HTTP client and the support host are mocked, so a request is judged by the arguments it would be
 * sent with. Each test begins with the locale 'en-US', which is why the expected paths hold
 * 'en-us'.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import { setLocale } from '@/store/deviceActions';
import { dispatch } from '@/store/storeAccessor';
import { readHeight } from './articlePage';
import { getArticleById, getLocale, getRelatedArticlesByTitle, voteArticleUp } from './helpCenterClient';
import { consZendeskURI, extractElementFromURL, relativePathOfHelpCenter } from './helpCenterLinks';

/**
 * Vitest moves vi.mock above the imports, so the mock function must be hoisted as well to exist
 * when the factory uses it.
 */
const sendRequest = vi.hoisted(() => vi.fn());
vi.mock('@/services/http/client', () => ({ sendRequest }));
// A fixed host lets whole addresses be compared.
vi.mock('@/services/http/hosts', () => ({ getSupportHost: () => 'https://help.example' }));

// The reset also forgets earlier calls, which the test of the requests would otherwise find in its
// list.
beforeEach(() => {
  startStore();
  dispatch(setLocale('en-US'));
  sendRequest.mockReset();
});

// Traditional Chinese is served by zh-cn, and a language without articles of its own by en-us.
it.each([
  ['zh-Hant-TW', 'zh-cn'],
  ['ja-JP', 'en-us'],
])('reads the articles for %s in %s', (locale, language) => {
  dispatch(setLocale(locale));
  expect(getLocale()).toBe(language);
});

// Slashes, the question mark and the equals sign are encoded, so the odd id stays one segment
// below articles/ and adds no parameters.
it('asks the help centre with the ids of links as single segments, and tells it nothing of the user', () => {
  void getArticleById('../../users?x=1');
  void getRelatedArticlesByTitle('fee', 6);
  void voteArticleUp(42);
  const root = 'https://help.example/api/v2/help_center';
  const headers = { 'Content-Type': 'application/json' };
  const locales = { 'filter[locales]': 'en-us' };
  // Each call has a single argument, so flat turns the calls into a list of requests. toEqual
  // would fail on a further header but treats page: undefined like a missing key.
  expect(sendRequest.mock.calls.flat()).toEqual([
    { method: 'get', url: `${root}/en-us/articles/..%2F..%2Fusers%3Fx%3D1`, headers, params: locales },
    {
      ...{ method: 'get', url: `${root}/articles/search.json`, headers },
      params: { ...locales, locale: 'en-us', query: 'fee', per_page: 6, page: undefined },
    },
    { method: 'post', url: `${root}/articles/42/up.json`, headers, data: locales },
  ]);
});

// The id ends at the first hyphen, and the title keeps a query that follows it. Types other than
// articles and categories give undefined here, and so do foreign hosts, even with the right name
// in their path or at the start of their own.
it.each([
  ['https://help.example/hc/en-us/articles/42-How-to', { type: 'articles', id: '42', title: 'How-to' }],
  ['https://help.example/hc/en-us/articles/42-Intro?x=1', { type: 'articles', id: '42', title: 'Intro?x=1' }],
  ['https://help.example/hc/en-us/categories/7', { type: 'categories', id: '7' }],
  ['https://help.example/hc/en-us/sections/9-x', undefined],
  ['https://other.example/hc/en-us/articles/42-How-to', undefined],
  ['https://other.example/help.example/articles/42', undefined],
  ['https://help.example.other.example/articles/42', undefined],
])('finds in %s the page %j', (url, link) => {
  expect(extractElementFromURL(url)).toEqual(link);
});

// Each space becomes a hyphen of its own, so two spaces give two, and the question mark is
// encoded.
it('names the public page of an article', () => {
  expect(relativePathOfHelpCenter('articles', consZendeskURI(42, 'How  to pay?'))).toBe(
    'https://help.example/hc/en-us/articles/42-How--to-pay%3F',
  );
});

// '0' has the form of a number but is not above zero; '1e999' already fails on its form, as only
// digits and one point are let through.
it('takes heights from a page and nothing else', () => {
  expect(['640', '12.5', '0', '-3', '1e999', 'NaN', '{}', ''].map(readHeight)).toEqual([
    ...[640, 12.5],
    ...Array(6).fill(undefined),
  ]);
});
