import { fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { Platform } from 'react-native';
import { expect, test, vi } from 'vitest';
import { deviceInfo } from '@/platform/deviceInfo';
import type { AssetTokenRecord } from '@/store/models/types';
import { readTyped } from './decimalKeyboard';
import { describeFiatValue, getAmountFontSize, NewFormAmount } from './NewFormAmount';
import { NewFormMemo } from './NewFormMemo';

vi.mock('react-redux', async (load) => ({
  ...(await load<object>()),
  useSelector: () => ({ unit: 'USD', symbol: '$' }),
}));

test.each([
  ['', 2500, ''],
  ['0', 2500, ''],
  ['1.5', 2500, '$3\u202f750.00'],
  ['1.5', 0, ''],
  ['1.5', undefined, ''],
  ['0.3', '0.1', '$0.03'],
  ['123456789012345678.9', 1, '$123\u202f456\u202f789\u202f012\u202f345\u202f678.90'],
  ['-1', 2500, ''],
  ['abc', 2500, ''],
  ['1,5', 2500, '$3\u202f750.00'],
  ['1,500', 2500, ''],
])('%j at the price of %s is worth %j', (amount, price, value) => {
  expect(describeFiatValue(amount, price, '$')).toBe(value);
});

test.each([
  ['ios', ',', '1.'],
  ['ios', '.', '1,'],
  ['web', ',', '1,'],
])('on %s, with %j on its number pad, a comma that has just been typed shows as in %j', (OS, pad, shown) => {
  Object.assign(Platform, { OS });
  vi.spyOn(deviceInfo, 'getDecimalSeparator').mockReturnValue(pad);
  expect(['1,', '1,234'].map(readTyped)).toEqual([shown, '1,234']);
  Object.assign(Platform, { OS: 'web' });
});

test('digits get smaller from the seventh on, and no amount is cut off', () => {
  const sizes = [0, 6, 7, 20].map(getAmountFontSize);
  expect(sizes).toEqual([35, 35, 25, 25]);
  expect(getAmountFontSize(30) * 30).toBeLessThanOrEqual(25 * 20);
});

const token = {
  chainType: 'ETHEREUM',
  symbol: 'ETH',
  decimal: 18,
  balance: '1500000000000000000',
  price: 2500,
} as AssetTokenRecord;

const heard = vi.fn();

function Form() {
  const [amount, setAmount] = useState('');
  const take = (text: string) => {
    heard(text);
    setAmount(text);
  };
  return <NewFormAmount testID="amount" selectedAssetToken={token} amount={amount} onChangeText={take} />;
}

test('the form hears what was typed, unchanged, and the field shows what the form holds', () => {
  render(<Form />);
  expect(screen.getByTestId('balance').textContent).toBe('1.5 ETH');

  const field = screen.getByTestId<HTMLInputElement>('amount');
  for (const text of ['0.000000000000000001', ' 1 ', 'abc']) {
    fireEvent.change(field, { target: { value: text } });
    expect(heard).toHaveBeenLastCalledWith(text);
    expect(field.value).toBe(text);
  }
});

test('the memo keeps its own name', () => {
  render(<NewFormMemo testID="memo" placeholder="other" />);
  expect(screen.getByTestId('memo').getAttribute('placeholder')).toBe('memo');
});
