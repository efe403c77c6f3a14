/*
 * Checks that isAppLink judges a link by the text before its first colon, in either case.
 */
import { expect, test } from 'vitest';
import { isAppLink } from './appLinks';

test('the app knows the links that phones bring to it', () => {
  const links = ['WC:ab@2?symKey=0', 'simplewallet://eos.io?param=', 'ethereum:0x1'];
  expect(links.map(isAppLink)).toEqual([true, true, true]);
  // In 'wc' there is no colon, so the scheme is cut to nothing.
  const others = ['https://wc:1@shop.example/', 'mailto:wc@shop.example', 'wc', '', ':wc'];
  expect(others.map(isAppLink)).toEqual([false, false, false, false, false]);
});
