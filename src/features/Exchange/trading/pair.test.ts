/*
 * Checks the rules of pair.ts on a small list of tokens: what may be offered, which pair a picked
 * token makes and when a pair can be turned round. No trade is needed, because these functions
 * work on their arguments alone.
 */
import { expect, test, vi } from 'vitest';
import type { TradableToken } from '@/services/exchange/types';
import { canChangeDirection, getOfferedTokens, getPickedPair } from './pair';

// The handlers in pair.ts need these modules, the tested functions don't; replacing them keeps the
// real ones from loading.
vi.mock('./amountInput', () => ({ dismissKeyboard: vi.fn() }));
vi.mock('./liveQuote', () => ({ updateRateAndPriceDebounce: vi.fn() }));
vi.mock('./trader', () => ({ getTrader: vi.fn(), refreshBalances: vi.fn() }));

const token = (symbol: string, ...opposites: string[]): TradableToken => {
  return { symbol, opposites, contractAddress: symbol, decimal: 18, precision: 4, logo: '' };
};
/**
 * GONE is listed as an opposite but is no token in TOKENS, BTC can only be bought, and KNC is
 * missing from TOKENS itself.
 */
const ETH = token('ETH', 'USDT', 'DAI', 'BTC');
const USDT = token('USDT', 'ETH');
const DAI = token('DAI', 'GONE', 'ETH');
const BTC = token('BTC');
const ODD = token('ODD', 'GONE');
const KNC = token('KNC', 'DAI');
const TOKENS = [ETH, USDT, DAI, BTC, ODD];

const getSymbols = (tokens: TradableToken[]) => tokens.map(({ symbol }) => symbol).join();

test('offers all that can be sold, and to buy what is traded against it', () => {
  expect(getSymbols(getOfferedTokens(TOKENS, 'maker', ETH))).toBe('ETH,USDT,DAI,ODD');
  expect(getSymbols(getOfferedTokens(TOKENS, 'taker', DAI))).toBe('ETH');
  expect(getOfferedTokens(TOKENS, 'taker', BTC)).toEqual([]);
});

test.each([
  ['another token to buy', 'taker', ETH, USDT, DAI, 'ETH,DAI'],
  ['one to sell for the same', 'maker', USDT, ETH, DAI, 'DAI,ETH'],
  ['to sell what was bought', 'maker', ETH, USDT, USDT, 'USDT,ETH'],
  ['to sell what was bought, but not for the same', 'maker', ETH, KNC, KNC, 'KNC,DAI'],
  ['one whose first opposite is gone', 'maker', ETH, USDT, DAI, 'DAI,ETH'],
  ['one that is only bought', 'maker', USDT, ETH, BTC, 'ETH,BTC'],
  ['one without any tradable opposite', 'maker', ETH, USDT, ODD, undefined],
] as const)('picks %s', (_name, mode, makerToken, takerToken, picked, expected) => {
  const pair = getPickedPair(TOKENS, mode, { makerToken, takerToken }, picked);
  // Sold token first, then the bought one; no pair stays undefined.
  expect(pair && getSymbols([pair.makerToken, pair.takerToken])).toBe(expected);
});

test('turns round only what is traded both ways', () => {
  // The small letters show that the case of a symbol doesn't matter here.
  expect(canChangeDirection({ makerToken: ETH, takerToken: token('usdt', 'eth') })).toBe(true);
  expect(canChangeDirection({ makerToken: ETH, takerToken: BTC })).toBe(false);
});
