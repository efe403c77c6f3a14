import { beforeEach, expect, test, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import { isNetworkSupported } from '@/features/Exchange/rules/marketRules';
import type { PairPrice } from '@/services/api/market';
import { setCurrency, setLocale } from '@/store/deviceActions';
import { globalCurrenciesDb } from '@/store/localData/globalStates';
import { dispatch } from '@/store/storeAccessor';
import { showLocalData } from '@/store/testStore';
import { convertPrice, formatChange, formatLocaleMoney, formatPrice, getChangeColor } from './formatMarket';
import { formatPricePair } from './quotationRow';

const user = vi.hoisted(() => ({ rates: {} as Record<string, unknown> }));

vi.mock('./exchangePairStore', () => ({ selectExchangeRates: () => user.rates }));
vi.mock('@/services/support/pages', () => ({ toHelpCenter: vi.fn() }));

beforeEach(() => {
  startStore();
  showLocalData(globalCurrenciesDb, [{ unit: 'CNY', symbol: '¥' }]);
  dispatch(setCurrency('CNY'));
  user.rates = { CNY: 7 };
});

test.each([
  [2, '¥14'],
  ['0.1', '¥0.7'],
  [0, '¥0'],
  [100, '¥700'],
  [0.00176, '¥0.01232'],
  [1.05, '¥7.35'],
])('a price of %s dollars is %s', (price, text) => expect(formatPrice(price)).toBe(text));

test('without a rate prices and amounts stay in dollars', () => {
  user.rates = {};
  expect(formatPrice(2)).toBe('$2');
  expect(formatPrice(1, false)).toBe('1');
  expect(convertPrice('1.239')).toBe(1.24);
  expect(formatLocaleMoney(2e6, true, true)).toBe('$2.00 M');
});

test.each([
  ['en', 1.5e9, false, '1.50 B'],
  ['en', 999, false, '999'],
  ['en', 2e5, true, '1.40 M'],
  ['zh-CN', 1.5e9, false, '15.00 亿'],
  ['ZH-tw', 2e5, true, '140.00 万'],
  ['zh', 3e12, false, '3.00 万亿'],
  ['zh-Hant-TW', 1.5e9, false, '15.00 億'],
])('in %s %d dollars (converted: %s) are %s', (locale, amount, isConverting, text) => {
  dispatch(setLocale(locale));
  expect(formatLocaleMoney(amount, isConverting)).toBe(text);
});

test.each([
  [0.0123, '+1.23%', '#5FC299'],
  [-0.05, '-5.00%', '#E86767'],
  [0, '+0%', '#B2BAC4'],
  [undefined, '+0%', '#5FC299'],
])('a change of %s is %s', (change, text, color) => {
  expect(formatChange(change)).toBe(text);
  expect(getChangeColor(change)).toBe(color);
});

test.each([
  ['binance_eth_usdt', { tokenIn: 'ETH', tokenOut: 'USDT', market: 'Binance', price: 3 }],
  ['ethereum', { tokenIn: 'ETH', tokenOut: '', market: '', price: 3 }],
])('the row of %s', (slug, row) =>
  expect(formatPricePair({ slug, symbol: 'eth', price: '1.5', rate: 2 } as PairPrice)).toMatchObject(row),
);

test('the exchange serves one network in each environment', () => {
  expect(isNetworkSupported('DEVELOPMENT', 1, 'ETHEREUM')).toBe(false);
  expect(isNetworkSupported('DEVELOPMENT', '0x5', 'ETHEREUM')).toBe(true);
  expect(isNetworkSupported('STAGING', '1', 'ETHEREUM')).toBe(true);
  expect(isNetworkSupported('PRODUCTION', 1, 'BITCOIN')).toBe(false);
});
