/*
 * Parses each address with the URL of whatwg-url-minimum and with the runtime's own, and expects
 * toPlainHost to turn the first one's host into the second one's.
 */
import { expect, test } from 'vitest';
import { URL as PhoneURL } from 'whatwg-url-minimum';
import { toPlainHost } from './hostNames.native';

test.each([
  'https://uniswаp.org/',
  'https://ｅvil.com',
  'https://evil。com',
  'https://evil\u00ad.com',
  'https://www.good.com\u200b.evil.com',
  'https://MÜNCHEN.de',
  'https://faß.de',
  'https://пример.рф',
  'https://例え.jp',
  'https://نامه\u200cای.com',
  'https://क्\u200dष.com',
  'https://good.com／evil.com',
  'https://good.com＠evil.com',
  'https://good.com？evil.com',
])('the host of %s is known by the name that browsers give it', (address) => {
  // An address that the runtime refuses counts as empty, which is also toPlainHost's answer:
  // "good.com／evil.com" folds to a name with a plain slash.
  const known = URL.canParse(address) ? new URL(address).hostname : '';
  expect(toPlainHost(new PhoneURL(address).hostname)).toBe(known);
});
