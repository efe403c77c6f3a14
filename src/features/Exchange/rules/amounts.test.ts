/*
 * Pins down how typed amounts, shortcuts, fees and limits are worked out for an ETH and USDT pair.
 * The balance and the notices are mocked, so a test sets the first and inspects the second. Store
 * state is supplied by assigning storeAccessor.getState, which stays in place for the tests that
 * follow. Most cases are table rows, with the input first and the expected result last.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { toBN } from '@/base/math';
import type { TradableToken } from '@/services/exchange/types';
import type { WalletRecord } from '@/store/models/types';
import { storeAccessor } from '@/store/storeAccessor';
import {
  calcFeeInTakerToken,
  calcMinimalReceivedAmount,
  calcReceivedAmount,
  calculateMinerFee,
  verifyContractVersion,
} from './orderMath';
import { toastInfo } from './toastInfo';
import { getMakerTakerTokenAmountUnitByPercent, getNewMakerTakerTokenAmountUnit } from './tradeAmounts';
import type { MakerOrder, OperateInputMode } from './types';
import { validateAll } from './validateAmounts';

/**
 * vi.mock is moved above the imports, so the value its factory uses is made with vi.hoisted. It is
 * an object so that tests can change current after the mock is set up.
 */
const balance = vi.hoisted(() => ({ current: '0' }));
vi.mock('./toastInfo', () => ({ toastInfo: vi.fn() }));
vi.mock('@/store/tokens/tokenSelectors', () => ({ getSourceTokenBalanceBN: () => toBN(balance.current) }));

// mockClear returns the mock, which is a function, and Vitest would run a function returned from
// beforeEach as cleanup; void prevents that. Clearing keeps the notice counts separate for each
// test.
beforeEach(() => void vi.mocked(toastInfo).mockClear());

const token = (symbol: string, precision: number, maxTradeAmount: string): TradableToken => ({
  symbol,
  precision,
  maxTradeAmount,
  minTradeAmount: '0.01',
  decimal: 18,
  contractAddress: `0x${symbol}`,
  logo: '',
});
const ETH = token('ETH', 6, '100');
const USDT = token('USDT', 2, '50000');
const pair = { makerToken: ETH, takerToken: USDT };

/**
 * A feeFactor of 30 is divided by 10000, so the fee is 0.3%: 3 of the default 1000.
 */
const order = (protocol: MakerOrder['protocol'], makerAssetAmount = '1000') =>
  ({ protocol, makerAssetAmount, feeFactor: 30 }) as MakerOrder;

test('the fee leaves exact base units, and only pools may slip', () => {
  expect(calcReceivedAmount(order('RFQV1'))).toBe('997');
  // Far beyond what a JavaScript number holds exactly, so any step through one would change the
  // last digits.
  expect(calcReceivedAmount(order('RFQV1', '123456789012345678901234567890'))).toBe(
    '123086418645308641864530864186',
  );
  expect(calcMinimalReceivedAmount(order('PMMV5'), 0.5)).toBe('997');
  // 997 is left after the fee, and 0.5% slippage gives 997 × 0.995 = 992.015, rounded to 992. The
  // PMMV5 order above keeps 997, as it isn't a pool.
  expect(calcMinimalReceivedAmount(order('AMMV2'), 0.5)).toBe('992');
  // The fee of 3 base units, moved by 6 decimals.
  expect(calcFeeInTakerToken(order('RFQV1'), 6)).toBe('0.000003');
});

// With 2 units of gas, the highest fee of 7 wins over the price of 5. NaN isn't positive, so the
// second row falls back to 5. With no price the result must be NaN, since 0 would look free.
test.each([
  [{ gasPrice: 5, maxFeePerGas: 7 }, '14'],
  [{ gasPrice: 5, maxFeePerGas: Number.NaN }, '10'],
  [{}, 'NaN'],
])('the miner fee at %o', (prices, fee) => expect(calculateMinerFee(2, prices).toFixed()).toBe(fee));

// Only major and minor are compared with 5.2, so 5.2.9 passes while 5.3.0 doesn't. 6.0.0 fails on
// its major number although its minor is lower. A missing version reads as major 0, which isn't
// newer.
test.each([
  ['5.2.9', true],
  ['4.9.0', true],
  ['5.3.0', false],
  ['6.0.0', false],
  [undefined, true],
])('contracts of version %s', (version, isSupported) => {
  storeAccessor.getState = () => ({ quandrel: { addressBookV5: { version } } }) as never;
  expect(verifyContractVersion()).toBe(isSupported);
});

/**
 * The array holds the expected sold and bought amounts, in that order. Without a notice, the test
 * demands that none is shown.
 */
type Typed = [
  name: string,
  OperateInputMode,
  typed: string,
  rate: string,
  max: string,
  string[],
  notice?: string,
];
// Typed text is cut, not rounded, to the token's places: 100.999 USDT becomes 100.99, and 100.99 /
// 2000 = 0.050495 ETH. The derived side may have more places, as 2469.134 shows. A market maker's
// maximum of '0' sets no limit. In the last row 900000 is first held to 800000, which would need
// 400 ETH; the limit of 100 ETH then brings it to 200000, and only the selling notice appears.
test.each<Typed>([
  ['too many places', 'maker', '1.2345678', '2000', '', ['1.234567', '2469.134']],
  ['less than a token has places for', 'maker', '0.0000005', '2000', '', ['0.000000', '0']],
  ['unfinished typing', 'maker', '1.50', '2000', '', ['1.50', '3000']],
  ['no rate', 'maker', '1', '~', '', ['1', '']],
  ['nothing typed', 'taker', '', '2000', '', ['', '']],
  ['what nobody offers', 'maker', '2', '2000', '0', ['2', '4000']],
  [
    'more than is bought of one',
    'maker',
    '9',
    '2000',
    '4',
    ['4', '8000'],
    'more_than_sell_maximum_$value 4 ETH',
  ],
  ['the other side', 'taker', '100.999', '2000', '', ['0.050495', '100.99']],
  [
    'too much to buy',
    'taker',
    '900',
    '2000',
    '500',
    ['0.25', '500'],
    'more_than_buy_maximum_$value 500 USDT',
  ],
  [
    'too much to buy and to sell',
    'taker',
    '900000',
    '2000',
    '800000',
    ['100', '200000'],
    'more_than_sell_maximum_$value 100 ETH',
  ],
])('%s', (_name, operateInputMode, typed, rate, maxAmountFromMM, [sold, bought], notice) => {
  const isSelling = operateInputMode === 'maker';
  // The side that isn't typed starts with a stale 7, so a result that fails to replace it is
  // noticed.
  const amounts = {
    makerTokenAmountUnit: isSelling ? typed : '7',
    takerTokenAmountUnit: isSelling ? '7' : typed,
  };
  expect(
    getNewMakerTakerTokenAmountUnit({ ...pair, ...amounts, rate, operateInputMode, maxAmountFromMM }),
  ).toEqual({ makerTokenAmountUnit: sold, takerTokenAmountUnit: bought });
  expect(vi.mocked(toastInfo).mock.calls).toEqual(notice ? [[`quandrel_$token_${notice}`]] : []);
});

// At a price of 1e11 the reserve is 1 - 0.9625 = 0.0375 ETH. Results are cut to four places:
// 1.00009 - 0.0375 = 0.96259 gives 0.9625. Without a price nothing is held back, and half of the
// balance leaves more than the reserve, so it stays 0.5. A balance of 0.02 can't cover the
// reserve, which yields an empty amount.
test.each([
  ['all but the reserve', '1', 1, { gasPrice: '1e11' }, '0.9625'],
  ['a balance that would round up', '1.99999', 1, {}, '1.9999'],
  ['a rest that would round up', '1.00009', 1, { gasPrice: '1e11' }, '0.9625'],
  ['what the highest fee leaves', '1', 1, { baseFeePerGas: '1e11', maxFeePerGas: '2e11' }, '0.95'],
  ['a half, which leaves enough', '1', 0.5, { baseFeePerGas: '1e11' }, '0.5'],
  ['less than the reserve', '0.02', 1, { gasPrice: '1e11' }, ''],
])('a shortcut sells %s', async (_name, owned, percent, prices, sold) => {
  balance.current = owned;
  storeAccessor.getState = () => ({ quandrel: { percentAmountGasScale: 1.5 } }) as never;
  const amounts = await getMakerTakerTokenAmountUnitByPercent({
    ...pair,
    ...prices,
    rate: '2000',
    percent,
    currentWallet: {} as WalletRecord,
    currentNetwork: { chainId: 1 },
    getEstimatedGasLimit: async () => 200000,
  });
  expect(amounts.makerTokenAmountUnit).toBe(sold);
  // An empty amount must come with exactly one notice, and a usable one with none.
  expect(toastInfo).toHaveBeenCalledTimes(sold ? 0 : 1);
});

// Selling all keeps up to the token's 8 places. Half of 1.23456789 is 0.617283945, cut to 0.6172,
// but half of 0.00008 keeps its fifth place, because four places would leave nothing.
test.each([
  ['all', '0.000091239', 1, '0.00009123'],
  ['all', '1.23456789', 1, '1.23456789'],
  ['a half', '1.23456789', 0.5, '0.6172'],
  ['a half', '0.00008', 0.5, '0.00004'],
])('a shortcut sells %s of %s of a dear token', async (_name, owned, percent, sold) => {
  balance.current = owned;
  const amounts = await getMakerTakerTokenAmountUnitByPercent({
    ...{ ...pair, makerToken: token('WBTC', 8, '100') },
    ...{ rate: '60000', percent, currentWallet: {} as WalletRecord, currentNetwork: { chainId: 1 } },
    getEstimatedGasLimit: async () => 200000,
  });
  expect(amounts.makerTokenAmountUnit).toBe(sold);
});

type Checked = [OperateInputMode, sold: string, bought: string, limits: object, message: string];
// The rows also fix which check answers first. 101 ETH is reported as too much although 1.234 has
// too many places for USDT. Zero is invalid at a known rate, but falls under the minimum when the
// rate is '~'. A maker's minimum of 6 replaces the token's own 0.01, and a maker's maximum of '0'
// is ignored.
test.each<Checked>([
  ['maker', '', '', {}, 'pls_input_a_valid_amount'],
  ['maker', '1.1234567', '', {}, 'unvalid_input_amount'],
  ['maker', '0', '', {}, 'unvalid_input_amount'],
  ['maker', '0', '', { rate: '~' }, 'quandrel_$token_less_than_sell_minimum_$value 0.01 ETH'],
  ['maker', '5', '', { maxAmountFromMM: '4' }, 'quandrel_$token_more_than_sell_maximum_$value 4 ETH'],
  ['maker', '5', '', { maxAmountFromMM: '0' }, ''],
  ['maker', '5', '', { minAmountFromMM: '6' }, 'quandrel_$token_less_than_sell_minimum_$value 6 ETH'],
  ['taker', '101', '1.234', {}, 'quandrel_$token_more_than_sell_maximum_$value 100 ETH'],
  ['taker', '1', '1.234', {}, 'unvalid_input_amount'],
  ['taker', '1', '5', { maxAmountFromMM: '4' }, 'quandrel_$token_more_than_buy_maximum_$value 4 USDT'],
  ['taker', '1', '5', { minAmountFromMM: '6' }, 'quandrel_$token_less_than_buy_minimum_$value 6 USDT'],
])('%s amounts %s and %s with %o', (operateInputMode, sold, bought, limits, message) => {
  const amounts = { makerTokenAmountUnit: sold, takerTokenAmountUnit: bought };
  // The limits are spread last so that a row can override the rate of 2000.
  const result = validateAll({ ...pair, ...amounts, rate: '2000', operateInputMode, ...limits });
  expect(result).toEqual({ valid: message === '', message });
});
