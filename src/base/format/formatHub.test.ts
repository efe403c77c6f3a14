/*
 * Pins down the exact texts that the formatting functions give for amounts, prices, fees, token
 * rows, addresses and image links. Most cases sit at an edge: rounding direction, values too small
 * for the decimals shown, and input that is missing or unreadable.
 */
import { describe, expect, test } from 'vitest';
import { APP_HOST_CONFIG } from '@/base/buildConfig';
import { formatFee, formatGasPrice, formatTokenFee } from '@/base/format/fees';
import {
  formatAssetBalance,
  formatListAmount,
  formatMoney,
  formatNumHelper,
  formatPriceNumber,
  formatSmartAmount,
  formatToUnit,
  formatWithMiniValue,
  fromDecimalToUnit,
  fromUnitToDecimal,
  toSafeNumStr,
} from '@/base/format/numbers';
import { ellipsisAddress, textOverflow } from '@/base/format/text';
import { formatCDNSpeed, formatCDNUrl, formatTokenBalance, formatTokenValue } from '@/base/format/tokens';

test('amounts convert exactly between base units and whole units', () => {
  // Thirty digits are more than a JavaScript number can hold, so any detour through one would
  // break the round trip.
  const wei = '123456789012345678901234567890';
  expect(fromDecimalToUnit(wei, 18).toFixed()).toBe('123456789012.34567890123456789');
  expect(fromUnitToDecimal(fromDecimalToUnit(wei, 18), 18).toFixed()).toBe(wei);
  expect(fromUnitToDecimal('1.5', 18).toFixed()).toBe('1500000000000000000');
  // Decimals that aren't a whole number make the result NaN instead of an amount that is off by
  // powers of ten.
  expect(fromUnitToDecimal('1.5', 'many').isNaN()).toBe(true);
});

describe('numbers as texts', () => {
  // Display texts fall back to two significant digits when the given places would leave "0": 1290
  // with 8 decimals is 0.0000129, its first digit stands in the fifth place, so six places are
  // kept and cut to 0.000012. At most eight places are used, so 0.000000019 shows one digit.
  // `formatNumHelper` has no such fallback and gives "0". A price of 0.0001004 is just above the
  // limit for small prices and keeps six fixed decimals, while 0.000000654321 keeps four
  // significant digits. Money of -0.001 rounds to zero and loses its minus sign.
  test.each([
    ['a balance is never rounded up', formatAssetBalance('1999999999999999999', 18, 4), '1.9999'],
    ['thousands are separated', formatAssetBalance('123456700000', 8, 4), '1\u202f234.567'],
    ['less than the places show', formatAssetBalance('90000000000000', 18, 4), '0.00009'],
    ['of a small amount two digits', formatAssetBalance('1290', 8, 4), '0.000012'],
    ['of the smallest one', formatAssetBalance('19', 9, 4), '0.00000001'],
    ['less than can be shown', formatAssetBalance('-1', 18, 4), '-<0.00000001'],
    ['nothing', formatAssetBalance('-0', 18, 4), '0'],
    ['nothing left, to calculate with', formatNumHelper(4)('0.00009'), '0'],
    ['an ordinary price', formatPriceNumber('0.0001004', 6), '0.000100'],
    ['a very small price', formatPriceNumber('0.000000654321', 6), '0.0000006543'],
    ['no price', formatPriceNumber(0, 6), '0'],
    ['an unknown amount', formatAssetBalance(undefined, 18), '~'],
    ['an amount with unreadable decimals', formatAssetBalance('15', 'many'), '~'],
    ['plain digits to calculate with', formatNumHelper(12)('0.00000000012345', false), '0.000000000123'],
    ['no exponent and no separator', formatNumHelper(8)(1e21, false), '1000000000000000000000'],
    ['money has its decimals', formatMoney(1234.5), '1\u202f234.50'],
    ['money with more decimals', formatMoney('0.0123', 6), '0.012300'],
    ['no money', formatMoney(0), '0'],
    ['next to no loss', formatMoney(-0.001), '0.00'],
    ['a very small total', formatWithMiniValue('0.004'), '<0.01'],
    ['a short balance', formatSmartAmount(1234567), '1.23M'],
    ['a short row amount', formatListAmount('12.345678'), '12.3456'],
    ['a small row amount', formatListAmount('0.000012345'), '0.00001234'],
    ['a rate', formatToUnit(1500, 8), '0.000015'],
    ['gwei', formatGasPrice('30123456789'), '30.1234'],
    ['less than one gwei', formatGasPrice('1000001'), '0.001000001'],
  ])('%s', (_name, text, expected) => expect(text).toBe(expected));

  // What can't be read as a number becomes "0", so the result can go straight into a calculation.
  test.each([
    ['', '0'],
    ['1.', '1'],
    ['.5', '0.5'],
    [' 1,5 ', '1.5'],
    ['1e-7', '0.0000001'],
    ['abc', '0'],
  ])('the typed "%s" is %s', (typed, text) => expect(toSafeNumStr(typed)).toBe(text));
});

test('fees show in the coin and in fiat money', () => {
  // 21000 gas at 32000000000 wei is 672000000000000 wei, or 0.000672 ETH; at a price of 2000 that
  // is 1.344, shown as $1.34.
  const fee = { gas: 21000, feePerGas: '32000000000', decimal: 18, symbol: 'ETH' };
  expect(formatFee({ ...fee, price: 2000, fiatSymbol: '$' })).toEqual({
    tokenFee: '0.000672 ETH',
    fiatFee: '$1.34',
  });
  expect(formatFee({ ...fee, price: 1, fiatSymbol: '$' }).fiatFee).toBe('<$0.01');
  expect(formatFee({ ...fee, price: undefined }).fiatFee).toBe('~');
  // 21000 times 1001 wei is 0.000000000021021 ETH. Eight places would hide it, so twelve are used
  // to keep two digits, and fees round up: 21 becomes 22.
  expect(formatTokenFee({ ...fee, feePerGas: 1001 })).toBe('0.000000000022 ETH');
});

// The balance is 1.23456789, and times 1.996 it is worth about 2.464. Privacy mode is tested with
// an undefined balance because it has to win over the placeholder. A risky token still shows its
// balance but no value.
test.each([
  [{}, '1.2345', '$2.46'],
  [{ chainType: 'BITCOIN' as const }, '1.23456789', '$2.46'],
  [{ isPrivacyMode: true, balance: undefined }, '****', '****'],
  [{ balance: null }, '~', '~'],
  [{ isRisk: true }, '1.2345', '~'],
])('a token row with %o shows %s and %s', (fields, balance, value) => {
  const token = {
    chainType: 'ETHEREUM' as const,
    balance: '123456789',
    decimal: 8,
    price: '1.996',
    fiatSymbol: '$',
    ...fields,
  };
  expect([formatTokenBalance(token), formatTokenValue(token)]).toEqual([balance, value]);
});

test('long texts are cut to what fits', () => {
  const address = '0x6031564e7b2F5cc33737807b2E58DaFF870B590b';
  expect(ellipsisAddress(address, 10, 6)).toBe('0x6031564e...0B590b');
  expect(ellipsisAddress('short', 10, 6)).toBe('short');
  // The mark counts towards the ten characters, which leaves seven for the name.
  expect(textOverflow('A network name', 10)).toBe('A netwo...');
  expect(textOverflow('A name', 10)).toBe('A name');
});

test('only images that not every network lets through take the way round', () => {
  const image = 'https://lh3.googleusercontent.com/a?b=c';
  // The function picks its host by `BUILD_ENV`, so this holds only where that host equals the
  // production one.
  const forwarded = `${APP_HOST_CONFIG.PRODUCTION.requestHost.rails}/?forward=${image}`;
  expect(formatCDNUrl(image)).toBe(forwarded);
  expect(['', 'https://other.example/a.png', null].map(formatCDNUrl)).toEqual([
    '',
    'https://other.example/a.png',
    null,
  ]);
  expect(formatCDNSpeed(image, { defaultTokenIcon: 7 })).toEqual({ uri: forwarded });
  // Text that is no web address gives the default icon back as it is.
  expect(formatCDNSpeed('icon.ethLogo', { defaultTokenIcon: 7 })).toBe(7);
});
