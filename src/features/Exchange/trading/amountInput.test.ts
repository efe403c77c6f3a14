/*
 * Checks how typed text, focus changes, blurs and balance shortcuts move the two amounts of a
 * trade. Each test makes its own trade with createTrade and reads the outcome from its state,
 * while quotes, wallet, gas and validation are mocks. The conversion between the amounts is the
 * real one, so the expected numbers follow from the rate of the pair. Shortcuts answer
 * asynchronously, and the last two tests control what happens between a press and its answer.
 */
import { Keyboard } from 'react-native';
import { beforeEach, expect, test, vi } from 'vitest';
import { getMakerTakerTokenAmountUnitByPercent } from '@/features/Exchange/rules/tradeAmounts';
import type { TradeAmounts } from '@/features/Exchange/rules/types';
import { validateAmount } from '@/features/Exchange/rules/validateAmounts';
import type { TradableToken } from '@/services/exchange/types';
import {
  dismissKeyboardForValidation,
  handleInputBlur,
  handleInputChange,
  handleInputFocus,
  handleShortcutPress,
} from './amountInput';
import { updateRateAndPriceDebounce } from './liveQuote';
import { createTrade } from './trade';

/**
 * Hoisted because vi.mock factories run before the rest of the module. Tests flip it to false for
 * one call to act as an idle screen.
 */
const isAwake = vi.hoisted(() => vi.fn(() => true));
vi.mock('./liveQuote', () => ({ updateRateAndPriceDebounce: vi.fn(), wakeUpFromIDLE: isAwake }));
vi.mock('./trader', () => ({ getTrader: () => ({ currentWallet: { address: '0xme' } }) }));
vi.mock('@/base/errorReporter', () => ({ addQuandrelBreadcrumb: vi.fn() }));
vi.mock('@/features/Exchange/rules/nonceAndGasPrice', () => ({
  getNonceAndGasPrice: () => ({}),
  updateNonceAsync: vi.fn(),
}));
vi.mock('@/features/Exchange/rules/gasLimits', () => ({ getEstimatedGasLimit: vi.fn() }));
vi.mock('@/features/Exchange/rules/toastInfo', () => ({ toastInfo: vi.fn() }));
vi.mock('@/features/Exchange/rules/validateAmounts', () => ({ validateAmount: vi.fn() }));
// Only the share of the balance gets a fixed answer, 5 to sell for 10. The other exports stay
// real, which the conversion tests depend on.
vi.mock('@/features/Exchange/rules/tradeAmounts', async (original) => ({
  ...(await original<object>()),
  getMakerTakerTokenAmountUnitByPercent: vi.fn(async () => ({
    makerTokenAmountUnit: '5',
    takerTokenAmountUnit: '10',
  })),
}));
vi.mock('@/features/sheets/walletSelector/walletSwitcher', () => ({
  currentWalletNotMatchForQuandrel: () => false,
}));

const token = (symbol: string): TradableToken => {
  return { symbol, contractAddress: symbol, decimal: 18, precision: 4, logo: '' };
};
/**
 * At this rate 1.5 to sell buys 3, and buying 20 takes 10.
 */
const PAIR = { makerToken: token('ETH'), takerToken: token('USDT'), rate: 2 };

beforeEach(() => {
  vi.clearAllMocks();
  vi.spyOn(Keyboard, 'dismiss').mockReturnValue();
});

// The trade starts at 7, so an expected 7 means that the text was refused and the old amount
// stayed. Without the check for ambiguous text, "1,000" would be read as 1.000.
test.each([
  ['1 000,5', '1000.5'],
  ['1,234.5', '1234.5'],
  ['1.234.567,8', '1234567.8'],
  ['.5', '.5'],
  ['', ''],
  ['7..', '7'],
  ['1,000', '7'],
  ['-1', '7'],
  ['1e3', '7'],
])('takes %j for %j', (text, amount) => {
  const trade = createTrade({ ...PAIR, makerTokenAmountUnit: '7' });
  handleInputChange(trade, 'maker', text);
  expect(trade.getState().makerTokenAmountUnit).toBe(amount);
});

test('the amount in use leads, within the limits that were quoted for it', () => {
  const trade = createTrade({ ...PAIR, maxAmountFromMM: '9' });
  handleInputChange(trade, 'maker', '1,5\n');
  expect(trade.getState()).toMatchObject({ makerTokenAmountUnit: '1.5', takerTokenAmountUnit: '3' });

  // Changing the leading field drops the limit, which was quoted for the maker amount.
  handleInputFocus(trade, 'taker');
  expect(trade.getState()).toMatchObject({ operateInputMode: 'taker', maxAmountFromMM: undefined });
  handleInputChange(trade, 'taker', '20');
  expect(trade.getState()).toMatchObject({ makerTokenAmountUnit: '10', takerTokenAmountUnit: '20' });
  // The two changes and the focus between them ask for a quote once each.
  expect(updateRateAndPriceDebounce).toHaveBeenCalledTimes(3);
});

test('a field is checked when it is left, unless a confirm does that', () => {
  const trade = createTrade({ ...PAIR, makerTokenAmountUnit: '1', inputFocus: 'taker' });
  handleInputBlur(trade, 'maker');
  expect(validateAmount).toHaveBeenCalledTimes(1);
  // The next field has been entered before.
  expect(trade.getState().inputFocus).toBe('taker');

  // This sets the confirming flag, so the blur after it adds no check. The change to 2 clears the
  // flag, and the next blur checks again.
  dismissKeyboardForValidation(trade);
  handleInputBlur(trade, 'maker');
  expect(validateAmount).toHaveBeenCalledTimes(1);
  handleInputChange(trade, 'maker', '2');
  handleInputBlur(trade, 'maker');
  expect(validateAmount).toHaveBeenCalledTimes(2);
});

test('a part of the balance ignores the limit of the amount to buy, and a pair that has gone', async () => {
  const trade = createTrade({ ...PAIR, operateInputMode: 'taker', maxAmountFromMM: '10' });
  // Runs act after the press but before its answer is handled. Awaiting twice gives the pending
  // handler its turn.
  const press = async (act = () => {}) => {
    handleShortcutPress(trade, 0.5);
    act();
    await Promise.resolve();
    await Promise.resolve();
    return trade.getState().makerTokenAmountUnit;
  };
  // The token to sell changes while the answer is pending, so the 5 is dropped and the amount
  // stays empty. The next press starts with DAI and keeps its pair, so its 5 is taken.
  expect(await press(() => trade.setState({ makerToken: token('DAI') }))).toBe('');
  expect(await press()).toBe('5');
  const [options] = vi.mocked(getMakerTakerTokenAmountUnitByPercent).mock.lastCall ?? [];
  expect(options).toMatchObject({ percent: 0.5, maxAmountFromMM: undefined });

  // An idle screen stops the press before anything is calculated, so the count stays at two.
  isAwake.mockReturnValueOnce(false);
  handleShortcutPress(trade, 1);
  expect(getMakerTakerTokenAmountUnitByPercent).toHaveBeenCalledTimes(2);
});

test('what was entered last stays, however long a shortcut before it takes', async () => {
  const trade = createTrade(PAIR);
  // Holds the resolvers in the order of the presses, so that a test can answer them when it likes.
  const answers: ((amounts: TradeAmounts) => void)[] = [];
  vi.mocked(getMakerTakerTokenAmountUnitByPercent)
    .mockReturnValueOnce(new Promise((resolve) => answers.push(resolve)))
    .mockReturnValueOnce(new Promise((resolve) => answers.push(resolve)));
  const answer = async (index: number, amount: string) => {
    answers[index]?.({ makerTokenAmountUnit: amount, takerTokenAmountUnit: '' });
    // A timer fires after all pending promise callbacks, so the handler has finished before the
    // state is read.
    await new Promise((resolve) => setTimeout(resolve));
    return trade.getState().makerTokenAmountUnit;
  };
  handleShortcutPress(trade, 0.75);
  handleShortcutPress(trade, 0.25);
  // The second press has replaced the first, so 6 is dropped. Typing 3 then replaces the second
  // press, so 2 is dropped as well.
  expect(await answer(0, '6')).toBe('');
  handleInputChange(trade, 'maker', '3');
  expect(await answer(1, '2')).toBe('3');
});
