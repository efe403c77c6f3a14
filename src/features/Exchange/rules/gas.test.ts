/*
 * Checks the loop that refreshes nonces and gas prices, and the gas limits and fees worked out for
 * a trade. The node, the fee levels, the estimates and the market prices are all mocked, and fake
 * timers drive the loop. Prices and nonces live in module variables that outlast a test, so a test
 * sets up what it relies on by asking again or by changing the network.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ethereumClient } from '@/chains/ethereum/client';
import { getFeeGears } from '@/chains/fees/feeGears';
import { marketApi } from '@/services/api/market';
import { getEstimatedGasLimitRequest } from '@/services/exchange/quandrelApi';
import type { FeeGears } from '@/store/models/types';
import {
  calcGasFee,
  getEstimatedGasLimit,
  getEstimatedGasLimitPerProtocol,
  getTokenValue,
} from './gasLimits';
import {
  getNonceAndGasPrice,
  intervalUpdateNonceAndGasPrice,
  stopUpdateNonceAndGasPrice,
  updateGasPriceAsync,
} from './nonceAndGasPrice';

vi.mock('@/chains/ethereum/client', () => ({ ethereumClient: { getNonce: vi.fn() } }));
vi.mock('@/chains/fees/feeGears', () => ({ getFeeGears: vi.fn() }));
vi.mock('@/services/exchange/quandrelApi', () => ({ getEstimatedGasLimitRequest: vi.fn() }));
vi.mock('@/services/api/market', () => ({ marketApi: { getPrices: vi.fn() } }));

/**
 * A lower wait means a faster level: of the two default gears, the one priced '2' with a wait of 1
 * wins.
 */
const gear = (gasPrice: string, wait?: number) => ({ speed: '', gasPrice, wait });
const gears = (...list: FeeGears['gears']): FeeGears => ({ gears: list, defaultGear: 0, baseFeePerGas: '9' });
const owner = (address: string) => ({ chainType: 'ETHEREUM' as const, address });
const { getNonce } = vi.mocked(ethereumClient);

beforeEach(() => {
  vi.useFakeTimers();
  vi.mocked(getFeeGears)
    .mockReset()
    .mockResolvedValue(gears(gear('1', 5), gear('2', 1)));
  getNonce.mockReset().mockResolvedValue(7);
});
afterEach(() => {
  // Stopped while the fake clock is still in place, so that the pending timer is cleared on the
  // clock that made it.
  stopUpdateNonceAndGasPrice();
  vi.useRealTimers();
});

test('keeps the prices of the fastest level, of the exchange’s own before it, and through failures', async () => {
  await updateGasPriceAsync(1);
  expect(getNonceAndGasPrice('0xnew')).toMatchObject({ gasPrice: '2', baseFeePerGas: '9', nonce: undefined });
  // The exchange's own level wins in spite of its wait of 9 against 0. The failure after it must
  // leave that '3' standing.
  vi.mocked(getFeeGears).mockResolvedValue({ ...gears(gear('1', 0)), extra: { quandrel: gear('3', 9) } });
  await updateGasPriceAsync(1);
  vi.mocked(getFeeGears).mockRejectedValue(new Error('down'));
  await updateGasPriceAsync(1);
  expect(getNonceAndGasPrice('0xnew').gasPrice).toBe('3');
});

test('prices of an earlier network never replace those of the current one', async () => {
  let answerLate = (_: FeeGears) => {};
  // Only the first request hangs; the second gets the default answer. When '99' arrives at last, a
  // newer request has been made, so it is dropped.
  vi.mocked(getFeeGears).mockReturnValueOnce(new Promise((resolve) => (answerLate = resolve)));
  const late = updateGasPriceAsync(5);
  await updateGasPriceAsync(1);
  answerLate(gears(gear('99')));
  await late;
  expect(getNonceAndGasPrice('').gasPrice).toBe('2');
});

test('one loop runs, for the wallet it was last started with, until it is stopped', async () => {
  intervalUpdateNonceAndGasPrice(owner('0xA'), 1);
  intervalUpdateNonceAndGasPrice(owner('0xB'), 1);
  await vi.advanceTimersByTimeAsync(10_000);
  // The first loop had already sent its question when it was replaced, hence a single '0xa'. The
  // second asks at 0, 5 and 10 seconds.
  expect(getNonce.mock.calls.flat()).toEqual(['0xa', '0xb', '0xb', '0xb']);
  expect(getNonceAndGasPrice('0xb').nonce).toBe('7');

  // Stops one millisecond short of the fourth round, so the new mock answers it. That mock ends
  // the loop in the middle of a round: the answer 8 is still stored, but no further round is
  // planned.
  await vi.advanceTimersByTimeAsync(4999);
  getNonce.mockImplementation(async () => {
    stopUpdateNonceAndGasPrice();
    return 8;
  });
  await vi.advanceTimersByTimeAsync(20_000);
  expect(getNonce).toHaveBeenCalledTimes(5);
  expect(getNonceAndGasPrice('0xB').nonce).toBe('8');
});

test('nothing that another network has said is used for a trade', async () => {
  intervalUpdateNonceAndGasPrice(owner('0xA'), 137);
  await vi.advanceTimersByTimeAsync(0);
  expect(getNonceAndGasPrice('0xA')).toMatchObject({ nonce: '7', gasPrice: '2' });
  getNonce.mockRejectedValue(new Error('down'));
  vi.mocked(getFeeGears).mockRejectedValue(new Error('down'));
  // Every request now fails, so any value still present would have come from network 137.
  intervalUpdateNonceAndGasPrice(owner('0xA'), 1);
  await vi.advanceTimersByTimeAsync(0);
  expect(getNonceAndGasPrice('0xA')).toMatchObject({ nonce: undefined, gasPrice: null });
});

const limits = { pmm: 100_000, uniswap: 200_000, sushiswap: 300_000, bufferFactor: 1.1 };
// 100,000 × 1.1 = 110,000, but a pmm equal to the default 500,000 gets no buffer. Pools use the
// larger estimate, 300,000 × 1.1 = 330,000. AMMV1 without pool estimates falls back to pmm, and a
// missing factor counts as 1.
test.each([
  ['PMMV5', limits, 110_000],
  ['PMMV5', { ...limits, pmm: 500_000 }, 500_000],
  ['AMMV2', limits, 330_000],
  ['AMMV1', { pmm: 100_000, bufferFactor: 1.2 }, 120_000],
  ['RFQV1', { pmm: 400_000, uniswap: 1 }, 400_000],
  ['RFQV1', undefined, 500_000],
])('gas limit of %s with %o', (protocol, gasLimits, expected) => {
  expect(getEstimatedGasLimitPerProtocol({ protocol, gasLimits })).toBe(expected);
});

test('asks for the estimate from the market maker’s side, and does without it', async () => {
  const pair = { makerToken: { contractAddress: '0xsold' }, takerToken: { contractAddress: '0xbought' } };
  vi.mocked(getEstimatedGasLimitRequest).mockRejectedValue(new Error('down'));
  expect(await getEstimatedGasLimit(pair)).toBe(500_000);
  expect(getEstimatedGasLimitRequest).toHaveBeenCalledWith({
    makerAssetAddress: '0xbought',
    takerAssetAddress: '0xsold',
  });
});

test('fees fall back to the gas price, and are never free for want of one', async () => {
  const gas = { gasLimit: 200_000, needApprove: true };
  // Approval adds 100,000 gas: 300,000 × 30e9 wei is 9e15 wei, or 0.009 ETH.
  expect(await calcGasFee({ ...gas, gasPrice: 30e9 })).toBe(0.009);
  expect(await calcGasFee({ ...gas, gasPrice: '30000000000', maxFeePerGas: null })).toBe(0.009);
  expect(await calcGasFee({ ...gas, gasPrice: null })).toBeNaN();
});

test('values a token at its price, and not at all without one', async () => {
  vi.mocked(marketApi.getPrices).mockResolvedValueOnce([{ address: '0x', price: '2.5' }]);
  expect(await getTokenValue('0x', '4')).toBe(10);
  // An empty answer must give undefined, as 0 would claim that the token is worthless.
  vi.mocked(marketApi.getPrices).mockResolvedValueOnce([]);
  expect(await getTokenValue('0x', '4')).toBeUndefined();
});
