import { describe, expect, test } from 'vitest';
import { isValidDecimal } from '@/base/format/numbers';
import {
  formatFeeRange,
  getFeePerGasFromGears,
  isEIP1559Supported,
  isEIP1559Tx,
  toGwei,
  toWei,
} from './eip1559';

describe('the fee range', () => {
  const gwei = (amount: number) => toWei(amount);
  const coin = { gas: '21000', decimal: 18, symbol: 'ETH', price: 2000, fiatSymbol: '$' };

  test.each([
    ['without a maximum', {}, '0 ETH', '~'],
    ['at a maximum of zero', { maxFeePerGas: '0' }, '0 ETH', '$0'],
    ['without a base fee', { maxFeePerGas: gwei(40) }, '0.00084 ETH', '$1.68'],
    [
      'from the fee now to the maximum',
      { baseFeePerGas: gwei(30), maxPriorityFeePerGas: gwei(2), maxFeePerGas: gwei(40) },
      '0.000672 ETH ~ 0.00084 ETH',
      '$1.34 ~ $1.68',
    ],
    [
      'with a maximum that is reached now',
      { baseFeePerGas: gwei(30), maxPriorityFeePerGas: gwei(2), maxFeePerGas: gwei(32) },
      '0.000672 ETH',
      '$1.34',
    ],
    [
      'with one value in fiat money',
      { baseFeePerGas: gwei(30), maxFeePerGas: gwei(30.001) },
      '0.00063 ETH ~ 0.00063003 ETH',
      '$1.26',
    ],
  ])('%s', (_name, rates, tokenFee, fiatFee) =>
    expect(formatFeeRange({ ...coin, ...rates })).toEqual({ tokenFee, fiatFee }),
  );
});

test('wei and gwei convert exactly', () => {
  expect(toGwei('1')).toBe('0.000000001');
  expect(toWei('123456789.123456789')).toBe('123456789123456789');
});

test('the rates of a level are absent where the gears have none', () => {
  const rates = { maxFeePerGas: '2', maxPriorityFeePerGas: '1' };
  const gears = { gears: [{ speed: 'FAST', wait: 1, ...rates }] };
  expect(getFeePerGasFromGears(gears, 0)).toEqual(rates);
  expect(getFeePerGasFromGears(gears, 1)).toEqual({});
  expect(getFeePerGasFromGears(undefined, 0)).toEqual({});
});

test.each([
  ['12', 0, true],
  ['12.', 0, true],
  ['1.123456789', 9, true],
  ['1.1234567890', 9, false],
])('%s with at most %i decimals: %s', (text, places, isValid) =>
  expect(isValidDecimal(text, places)).toBe(isValid),
);

test('networks and transactions with EIP-1559 fees are recognised', () => {
  expect([1, '1', '0x1'].every((chainId) => isEIP1559Supported('ETHEREUM', chainId))).toBe(true);
  expect(isEIP1559Supported('BITCOIN', 1)).toBe(false);
  expect(
    [
      { type: '2' },
      { type: '0x2' },
      { maxFeePerGas: '1', maxPriorityFeePerGas: '0' },
      { maxFeePerGas: '1', maxPriorityFeePerGas: null },
      { type: 0 },
      undefined,
    ].map(isEIP1559Tx),
  ).toEqual([true, true, true, false, false, false]);
});
