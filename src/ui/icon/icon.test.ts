/*
 * Checks the lookup by name and the markup of the whole icon table.
 */
import { expect, it } from 'vitest';
import { findIcon, icon } from './icon';

it('finds only its own pictures under names that come from servers', () => {
  expect(findIcon('ethLogo')).toBe(icon.ethLogo);
  expect(['constructor', 'toString', '__proto__', ''].map(findIcon)).toEqual([
    undefined,
    undefined,
    undefined,
    undefined,
  ]);
});

it('draws well-formed pictures, texts of any script included', () => {
  // Decoded as latin1, one byte gives one character, so a byte outside printable ASCII stays
  // visible to the pattern below.
  const parse = (uri: string) => Buffer.from(uri.split(',')[1] ?? '', 'base64').toString('latin1');
  for (const [name, { uri }] of Object.entries(icon)) {
    const markup = parse(uri);
    expect(markup, name).toMatch(/^<svg .*<\/svg>$/);
    expect(markup, name).not.toMatch(/undefined|NaN|[^\x20-\x7e]/);
  }
});
