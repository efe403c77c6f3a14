import axios from 'axios';
import { expect, it, vi } from 'vitest';
import {
  addParams,
  ellipsisUrl,
  getAnchorString,
  getHostFromUrl,
  getParams,
  getRootDomainFromUrl,
  isDAppEntryUrl,
  shortenAddress,
  tryRedirectToHttps,
} from '@/base/url';

it.each([
  ['https://user:pass@host.com:8080/path?q#f', 'host.com'],
  ['https://a@b@host.com', 'host.com'],
  ['host.com/path', 'host.com'],
  ['https://evil.com\\@own.domain/', 'evil.com'],
  ['https://host.com?x=https://other.com', 'host.com'],
  ['http:///evil.com/', 'evil.com'],
  ['HTTPS:ev\nil.com:8443/', 'evil.com'],
  ['https://e vil.com/', ''],
  ['localhost:3000', 'localhost'],
  [undefined, ''],
])('finds the host of %s', (url, host) => {
  expect(getHostFromUrl(url)).toBe(host);
});

it('shortens hosts and addresses', () => {
  expect(
    ['https://a.b.own.domain/', 'localhost:3000', 'http://127.0.0.1:4600/', ''].map(getRootDomainFromUrl),
  ).toEqual(['own.domain', 'localhost', '127.0.0.1', '']);
  expect(['https://own.domain/', 'https://own.domain/a'].map(ellipsisUrl)).toEqual([
    'own.domain',
    'own.domain/...',
  ]);
  expect(isDAppEntryUrl('https://a.com/?x', 'https://a.com')).toBe(true);
  expect(isDAppEntryUrl('https://a.com/b?x', 'https://a.com')).toBe(false);
});

it('shows of a long address whose it is', () => {
  const host = `${'bank.com-'.repeat(20)}login.evil.com`;
  expect(shortenAddress('https://shop.com/')).toBe('https://shop.com');
  expect(shortenAddress(`https://shop.com/${'a'.repeat(60)}`)).toBe('shop.com');
  for (const address of [host, `https://${host}/`]) {
    expect(shortenAddress(address)).toMatch(/^….{45}login\.evil\.com$/);
  }
});

it.each([
  [
    'keeps a value that is there',
    { url: 'https://a.com?x=1', params: { x: 2, y: 'a b' } },
    'https://a.com?x=1&y=a+b',
  ],
  [
    'replaces it by force',
    { url: 'https://a.com?x=1&x=3', params: { x: 2 }, force: true },
    'https://a.com?x=2',
  ],
  ['keeps the fragment', { url: 'https://a.com#f', params: { x: 1 } }, 'https://a.com?x=1#f'],
  [
    'keeps a route in the fragment',
    { url: 'https://a.com?y=1#/r?z', params: { x: 1 } },
    'https://a.com?y=1&x=1#/r?z',
  ],
  ['writes "?" for no parameter', { url: 'https://a.com', params: {} }, 'https://a.com?'],
])('addParams %s', (_, input, expected) => {
  expect(addParams(input)).toBe(expected);
});

it('reads the query and the fragment', () => {
  expect(getParams('https://a.com?x=1&x=2&y=%20#f')).toEqual({ x: ['1', '2'], y: ' ' });
  expect(['https://a.com?x#f#g', 'https://a.com#f', 'https://a.com?x'].map(getAnchorString)).toEqual([
    '#f',
    '',
    '',
  ]);
});

it('moves to https only when that address answers', async () => {
  const get = vi.spyOn(axios, 'get').mockResolvedValueOnce({ status: 200, data: '<html>' });
  expect(await tryRedirectToHttps('http://a.com')).toBe('https://a.com');
  get.mockResolvedValueOnce({ status: 200, data: '' }).mockRejectedValueOnce(new Error('refused'));
  expect([await tryRedirectToHttps('http://a.com'), await tryRedirectToHttps('http://a.com')]).toEqual([
    'http://a.com',
    'http://a.com',
  ]);
  expect(await tryRedirectToHttps('https://a.com')).toBe('https://a.com');
  expect(get).toHaveBeenCalledTimes(3);
});
