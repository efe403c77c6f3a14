/*
 * Turns what the user does in the amount and payee fields into changes of the trade's state. The
 * field in use becomes the leading one, the other amount is recalculated from it, and a fresh
 * quote is requested afterwards. Two flags in the state, one for a confirm and one for a shortcut,
 * hold back the check that a blur would otherwise start. A counter shared by the whole module lets
 * later input overrule a shortcut whose answer is still awaited.
 */
import { Keyboard } from 'react-native';
import { addQuandrelBreadcrumb } from '@/base/errorReporter';
import { toBN } from '@/base/math';
import { getEstimatedGasLimit } from '@/features/Exchange/rules/gasLimits';
import { getNonceAndGasPrice, updateNonceAsync } from '@/features/Exchange/rules/nonceAndGasPrice';
import { getEffectiveSendMode } from '@/features/Exchange/rules/sendOrderModes';
import { toastInfo } from '@/features/Exchange/rules/toastInfo';
import {
  getMakerTakerTokenAmountUnitByPercent,
  getNewMakerTakerTokenAmountUnit,
} from '@/features/Exchange/rules/tradeAmounts';
import type { OperateInputMode } from '@/features/Exchange/rules/types';
import { validateAmount } from '@/features/Exchange/rules/validateAmounts';
import { currentWalletNotMatchForQuandrel } from '@/features/sheets/walletSelector/walletSwitcher';
import { isAmbiguous } from '@/features/Transfer/inputs/decimalKeyboard';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { updateRateAndPriceDebounce, wakeUpFromIDLE } from './liveQuote';
import type { Trade, TradeState } from './trade';
import { getTrader } from './trader';

export function dismissKeyboard(trade: Trade): void {
  Keyboard.dismiss();
  trade.setState({
    isConfirmingForValidation: false,
    isPercentShortcutPressed: false,
    inputFocus: undefined,
  });
}

/** For a confirm, which checks the amounts itself. */
export function dismissKeyboardForValidation(trade: Trade): void {
  // The flag has to be set before the keyboard goes, because the blur that follows reads it in
  // handleInputBlur and would otherwise check the amounts a second time.
  trade.setState({ isConfirmingForValidation: true, isPercentShortcutPressed: false, inputFocus: undefined });
  Keyboard.dismiss();
}

/** The amount of the focused input leads: the other one follows it. */
export function handleInputFocus(trade: Trade, mode: OperateInputMode): void {
  // With the wrong wallet the field is left again at once, and neither the state nor the quote
  // changes.
  if (currentWalletNotMatchForQuandrel(updateNonceAsync, getTrader().currentWallet)) {
    trade.parts[`${mode}Input`].current?.blur();
    return;
  }
  addQuandrelBreadcrumb(`focus ${mode} input`);
  trade.setState({ inputFocus: mode });
  const { operateInputMode, makerToken, takerToken, ...state } = trade.getState();
  // The wake-up comes first in the condition, so it also runs when the field that already leads is
  // entered again. In that case the amounts and their limits stay as they are.
  if (!wakeUpFromIDLE(trade) || operateInputMode === mode || !makerToken || !takerToken) return;

  // The limits were quoted for the amount that led before. They are left out of the calculation
  // and also cleared in the state until new ones arrive.
  const lead = { operateInputMode: mode, minAmountFromMM: undefined, maxAmountFromMM: undefined };
  const amounts = getNewMakerTakerTokenAmountUnit({ ...state, ...lead, makerToken, takerToken });
  trade.setState({ ...lead, ...amounts });
  updateRateAndPriceDebounce(trade);
}

/**
 * Takes groups of three only when a decimal part follows behind the other separator: "1,234.5" and
 * "1.234.567,8" match, "1,000" and "1234,5" don't.
 */
const WITH_THOUSANDS = /^\d{1,3}((,\d{3})+\.|(\.\d{3})+,)\d+$/;
/**
 * The lookahead spares the last separator, so "1.234.567,8" becomes "1234567,8".
 */
const ALL_SEPARATORS_BUT_THE_LAST = /[.,](?=.*[.,])/g;

/**
 * Some keyboards have a comma for the decimal point, a field of several lines takes line breaks, and a pasted text may
 * separate thousands. Nothing where it is no amount.
 */
function readTyped(text: string): string | undefined {
  const typed = text.replace(/\s/g, '');
  const isGrouped = WITH_THOUSANDS.test(typed);
  // Only the first comma turns into a point. A second one stays, as in "1,2,3", and makes the test
  // below fail.
  const amount = (isGrouped ? typed.replace(ALL_SEPARATORS_BUT_THE_LAST, '') : typed).replace(',', '.');
  // Empty text, "." and "7." pass too, so that an amount can be cleared or typed character by
  // character.
  return /^\d*\.?\d*$/.test(amount) ? amount : undefined;
}

/** Whatever is entered takes the place of a shortcut that is still being worked out. */
let latestEntry = 0;

export function handleInputChange(trade: Trade, mode: OperateInputMode, text: string): void {
  const state = trade.getState();
  const { makerToken, takerToken, operateInputMode } = state;
  if (!makerToken || !takerToken) return;
  // Counted before the text is judged, so even refused text overrules a pending shortcut.
  latestEntry += 1;
  // Pasted: a typed comma turns into a point before its decimals follow.
  if (isAmbiguous(text)) {
    toastInfo(t('ambiguous_$amount', { amount: text.trim() }));
    return;
  }
  const typed = readTyped(text);
  if (typed === undefined) return;
  // The edited field leads the calculation, whichever led before: at a rate of 2, typing 1.5 as
  // maker gives 3 as taker.
  const amounts = getNewMakerTakerTokenAmountUnit({
    ...state,
    makerToken,
    takerToken,
    operateInputMode: mode,
    // The limits are those of the amount that led when they were quoted.
    maxAmountFromMM: mode === operateInputMode ? state.maxAmountFromMM : undefined,
    ...(mode === 'maker' ? { makerTokenAmountUnit: typed } : { takerTokenAmountUnit: typed }),
  });
  // Clearing both flags makes the next blur check the amounts again, even after a confirm or a
  // shortcut.
  trade.setState({
    ...amounts,
    operateInputMode: mode,
    inputFocus: mode,
    isConfirmingForValidation: false,
    isPercentShortcutPressed: false,
  });
  updateRateAndPriceDebounce(trade);
}

/** A field can hear of its end after the next one has begun. */
function leaveField(trade: Trade, field: TradeState['inputFocus']): void {
  // If the next field has already put itself into inputFocus, clearing it here would wipe out the
  // newer value.
  if (trade.getState().inputFocus === field) trade.setState({ inputFocus: undefined });
}

/**
 * Checks the amounts with the field being left as the leading one. Nothing is checked while
 * neither amount is above zero, during a confirm, or after a shortcut until something is typed or
 * the keyboard is dismissed through this module.
 */
export function handleInputBlur(trade: Trade, mode: OperateInputMode): void {
  leaveField(trade, mode);
  if (!wakeUpFromIDLE(trade)) return;
  const state = trade.getState();
  const { makerTokenAmountUnit, takerTokenAmountUnit, sendOrderMode, makerToken } = state;
  const hasAmount = [makerTokenAmountUnit, takerTokenAmountUnit].some((amount) => toBN(amount).gt(0));
  if (!hasAmount || state.isConfirmingForValidation || state.isPercentShortcutPressed) return;
  validateAmount({
    ...state,
    operateInputMode: mode,
    sendOrderMode: getEffectiveSendMode(sendOrderMode, makerToken?.contractAddress),
  });
}

async function sellPartOfBalance(trade: Trade, percent: number): Promise<void> {
  track('quandrel_iex_amount$input', { type: `${percent * 100}%` });
  const { makerToken, takerToken, rate, gasLimit, operateInputMode, maxAmountFromMM } = trade.getState();
  if (!makerToken || !takerToken) return;
  latestEntry += 1;
  // Remembers the number of this press. If latestEntry has moved on after the await, something
  // newer was typed or pressed and the answer is dropped.
  const entry = latestEntry;
  const { currentWallet, currentNetwork } = getTrader();
  const { gasPrice, baseFeePerGas, maxFeePerGas } = getNonceAndGasPrice(currentWallet.address);
  const amounts = await getMakerTakerTokenAmountUnitByPercent({
    makerToken,
    takerToken,
    currentWallet,
    currentNetwork,
    percent,
    rate,
    gasLimit,
    gasPrice,
    baseFeePerGas,
    maxFeePerGas,
    maxAmountFromMM: operateInputMode === 'maker' ? maxAmountFromMM : undefined,
    getEstimatedGasLimit,
  });
  // The state is read again because the await leaves time for another pair to be chosen. The
  // tokens are compared as objects, so a replaced token object counts as another pair.
  const latest = trade.getState();
  const isSamePair = latest.makerToken === makerToken && latest.takerToken === takerToken;
  if (entry !== latestEntry || !isSamePair) return;
  // The percentage is a share of the token to sell, so maker leads from here on. This has to be
  // set before the focus below: handleInputFocus then finds its own mode already leading and
  // leaves the new amounts alone.
  trade.setState({ ...amounts, operateInputMode: 'maker', isPercentShortcutPressed: true });
  trade.parts.makerInput.current?.focus();
  updateRateAndPriceDebounce(trade);
}

/** A part of the balance to sell, or the wallet's own address as the payee. */
export function handleShortcutPress(trade: Trade, shortcut: number | string): void {
  if (!wakeUpFromIDLE(trade)) return;
  // Any string means the payee shortcut. Its text isn't read, as the address comes from the
  // current wallet.
  if (typeof shortcut === 'number') void sellPartOfBalance(trade, shortcut);
  else trade.parts.fillInPayee(getTrader().currentWallet.address);
}

export const handleAddressFocus = (trade: Trade): void => trade.setState({ inputFocus: 'payee' });
/**
 * Goes through leaveField so that a late blur of the payee field doesn't clear the focus of an
 * amount field.
 */
export const handleAddressBlur = (trade: Trade): void => leaveField(trade, 'payee');
