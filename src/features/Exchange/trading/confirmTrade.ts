/*
 * Takes a press of the confirm button through a chain of checks and opens the order sheet if all
 * of them pass. The checks that need no waiting come first, then the gas estimate, then those for
 * the chosen way of sending, by relayer or by the wallet itself. Since the user can go on typing
 * during each wait, the choice is recorded at the start and compared again before the sheet opens.
 * The sheet gets the amounts as they were at that time, together with callbacks that act on the
 * live trade when signing completes, breaks off or is cancelled.
 */
import { isETHAddress, isUpperCaseEqual } from '@/base/addresses/addresses';
import { ADDRESS_ETH } from '@/base/constants';
import { addQuandrelBreadcrumb } from '@/base/errorReporter';
import { type BigNumber, toBN } from '@/base/math';
import type { OrderToValidate, QuandrelSignFlowParams } from '@/features/Exchange/orders/confirm/types';
import { getStompClient } from '@/features/Exchange/quotes/quoteClient';
import {
  calcGasFee,
  type EstimatedGasLimits,
  getEstimatedGasLimit,
  getEstimatedGasLimitPerProtocol,
  getEstimatedGasLimits,
} from '@/features/Exchange/rules/gasLimits';
import { getNonceAndGasPrice, updateNonceAsync } from '@/features/Exchange/rules/nonceAndGasPrice';
import { isPositive, verifyContractVersion } from '@/features/Exchange/rules/orderMath';
import { getEffectiveSendMode, SendOrderModes } from '@/features/Exchange/rules/sendOrderModes';
import { toastInfo } from '@/features/Exchange/rules/toastInfo';
import { findReceiverProblem } from '@/features/Exchange/rules/validateOrder';
import { canPay, validateTradeAsync } from '@/features/Exchange/rules/validateTrade';
import { currentWalletNotMatchForQuandrel } from '@/features/sheets/walletSelector/walletSwitcher';
import { t, tt } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { selectQuandrelLatestOrUserUpdatedSlippageConfig } from '@/services/exchange/quandrelStore';
import { updateQuandrelTokens } from '@/services/exchange/refreshes';
import type { TradableToken } from '@/services/exchange/types';
import { delay } from '@/services/tasks/tasks';
import { selectIsOffline, selectQuandrelAgreeTerms } from '@/store/localData/globalSelectors';
import { selectIsInReview } from '@/store/reviewFlag';
import { getSourceTokenBalanceBN } from '@/store/tokens/tokenSelectors';
import { isTorviWallet } from '@/store/wallets/sources';
import { Toast } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { getActiveTrade } from './activeTrade';
import { dismissKeyboardForValidation } from './amountInput';
import {
  getRefusal,
  handleRateAndOrderUpdate,
  isNewOrderResponded,
  updateRateAndPriceDebounce,
} from './liveQuote';
import { NO_AMOUNTS, type Trade, type TradeState } from './trade';
import { getTrader } from './trader';

/** A trade that wallet, network and form allow. */
type FilledState = TradeState & { makerToken: TradableToken; takerToken: TradableToken };

/**
 * Applied to the base fee only: 1e11 is reckoned as 1.5e11, while a legacy gas price is used as it
 * is.
 */
const GAS_PRICE_MARGIN = 1.5;
/**
 * Passed to delay after the payee field is blurred, so that its address is in the state before
 * isReady looks at it.
 */
const BLUR_TAKES = 100;

const setInLastOrderProcessing = (trade: Trade, inLastOrderProcessing: boolean) =>
  trade.setState({ inLastOrderProcessing });

/**
 * The mode in effect depends on the token sold as well as on the user's choice. Checks, comparison
 * and sheet all ask here, so that they agree.
 */
const getSendMode = ({ sendOrderMode, makerToken }: TradeState) =>
  getEffectiveSendMode(sendOrderMode, makerToken?.contractAddress);

/** Leads the user to what is missing, and tells whether nothing is. */
function isReady(trade: Trade): boolean {
  const { makerToken, payeeInputVisible, payeeAddress, makerTokenAmountUnit, takerTokenAmountUnit } =
    trade.getState();
  const { currentWallet, isSupportedNetwork } = getTrader();
  // The agreement to the terms isn't asked for while the review flag is set.
  if (!selectQuandrelAgreeTerms() && !selectIsInReview()) {
    trade.setState({ termsModalVisible: true });
    return false;
  }
  if (!verifyContractVersion()) {
    showAlert(null, t('quandrel_updated_you_need_upgrade'));
    return false;
  }
  if (currentWalletNotMatchForQuandrel(updateNonceAsync, currentWallet)) return false;
  if (!isSupportedNetwork) {
    Toast.warning(t('not_support_this_network_yet'));
    return false;
  }
  if (selectIsOffline()) {
    toastInfo(t('internet_disconnect_without_rate_updated'));
    return false;
  }
  // Only the token to sell is looked at here. A missing token to buy ends the confirm later, after
  // the gas estimate.
  if (!makerToken) {
    // Whoever has refused to log in is asked again now that he wants to trade.
    void updateQuandrelTokens();
    return false;
  }
  // A payee address counts only while its field is shown, so a hidden one can't block the trade
  // here.
  if (payeeInputVisible && !isETHAddress(payeeAddress)) {
    trade.parts.payeeInput.current?.focus();
    return false;
  }
  // Catches empty amounts only. The text "0" passes and is refused later by canSendItself with a
  // notice.
  if (!makerTokenAmountUnit || !takerTokenAmountUnit) {
    trade.parts.makerInput.current?.focus();
    return false;
  }
  return true;
}

/** What the user has chosen and typed; quotes may change the rest while a confirm is under way. */
async function readChoice(trade: Trade): Promise<string> {
  // The receiver field may still be changing its value, so it has to settle before the state is
  // read. This happens at each comparison too, not just the first.
  await trade.parts.receiverInput.current?.settle();
  const { makerToken, takerToken, operateInputMode: mode, ...state } = trade.getState();
  // Only the leading amount belongs to the choice. If 0.45 was typed to sell, a quote may move the
  // other amount from 9 to 9.1 without ending the confirm.
  const typed = mode === 'maker' ? state.makerTokenAmountUnit : state.takerTokenAmountUnit;
  const { currentWallet, chainId } = getTrader();
  const tokens = [makerToken, takerToken].map((token) => token?.symbol);
  const receivers = [state.payeeInputVisible, state.payeeAddress, state.xChainReceiver.trim()];
  // Joined into one string, so two readings can be compared with ===. Sending mode, wallet and
  // chain are included, so switching any of them also ends the confirm.
  return [
    ...tokens,
    mode,
    typed,
    ...receivers,
    getSendMode(trade.getState()),
    currentWallet.id,
    chainId,
  ].join(' ');
}

/**
 * Has the trade validated for the relayer before there is an order, hence the null order and
 * validateOrder set to false. Its result alone decides whether the confirm goes on.
 */
const canRelay = (trade: Trade, state: FilledState) => {
  const { currentWallet, chainId } = getTrader();
  const { gasPrice, maxFeePerGas, nonce } = getNonceAndGasPrice(currentWallet.address);
  return validateTradeAsync(state, {
    ...state,
    makerOrder: null,
    validateOrder: false,
    nonce,
    gasPrice,
    maxFeePerGas,
    currentWallet,
    chainId,
    getEstimatedGasLimit,
    allowanceArea: trade.parts.allowanceArea.current,
    sendOrderMode: getSendMode(state),
    errorTrackLogCallback: (message) =>
      track('quandrel_iex$instanttrade', { to: 'quandrel_iex_instanttrade', message }),
  });
};

/**
 * Worked out once per confirm, used for the fee check and then handed on to the sheet.
 */
interface OwnCosts {
  needApprove: boolean;
  gasLimits?: EstimatedGasLimits;
}

/**
 * Estimates the fee from the base fee with its margin, or from the legacy gas price where no
 * positive base fee is known. With a base fee of 1e11 and 400000 gas that is 1.5e11 times 400000,
 * or 0.06 ether.
 */
async function getMinerFee({ order }: TradeState, { needApprove, gasLimits }: OwnCosts): Promise<BigNumber> {
  const { baseFeePerGas, gasPrice } = getNonceAndGasPrice(getTrader().currentWallet.address);
  const price = isPositive(baseFeePerGas) ? toBN(baseFeePerGas).times(GAS_PRICE_MARGIN) : gasPrice;
  // The protocol is known only if a quote has already brought an order, so it can be undefined
  // here.
  const gasLimit = getEstimatedGasLimitPerProtocol({ gasLimits, protocol: order?.protocol });
  return toBN(await calcGasFee({ gasLimit, gasPrice: price, needApprove }));
}

/** Whether the wallet can send this trade itself, as far as that is known before there is an order. */
async function canSendItself(trade: Trade, state: FilledState, costs: OwnCosts): Promise<boolean> {
  const { makerToken, takerToken, makerTokenAmountUnit: sold, takerTokenAmountUnit: bought } = state;
  const { currentWallet, chainId } = getTrader();
  const receiverProblem = findReceiverProblem(takerToken, state.xChainReceiver);
  if (receiverProblem) {
    toastInfo(tt(receiverProblem));
    return false;
  }
  const isTorvi = isTorviWallet(currentWallet.source);
  // Asked with isTorvi set to false, unlike in confirm, because here the wallet would send the
  // trade itself. A missing allowance ends the confirm for these wallets, while others carry
  // needApprove on to the sheet.
  if (isTorvi && trade.parts.allowanceArea.current?.currentNeedApprove({ isTorvi: false })) {
    toastInfo(t('quandrel_need_allowance'));
    return false;
  }

  const isSellingEther = isUpperCaseEqual(makerToken.contractAddress, ADDRESS_ETH);
  const ether = getSourceTokenBalanceBN(ADDRESS_ETH, currentWallet, chainId);
  const balance = getSourceTokenBalanceBN(makerToken.contractAddress, currentWallet, chainId);
  const fee = await getMinerFee(state, costs);
  let message = '';
  // The first problem found gives the message. Only the leading amount must be positive, and the
  // token balance is compared without a fee, so that a lack of the token and a lack of ether for
  // the fee get different texts.
  if (!isPositive(state.operateInputMode === 'maker' ? sold : bought)) message = t('unvalid_input_amount');
  else if (!canPay(balance, sold, toBN(0))) {
    message = t('$symbol_insufficient_balance', { symbol: makerToken.symbol });
  } else if (!canPay(ether, isSellingEther ? sold : 0, fee)) {
    message = t('$symbol_insufficient_balance_and_miner_fee', { symbol: 'ETH' });
    if (!isSellingEther) trade.setState({ showPopover: t('send_order_insufficient_eth') });
  }
  if (!message) return true;

  toastInfo(message);
  track('quandrel_iex_instanttrade$prevalidate', {
    message,
    maker_token_symbol: makerToken.symbol,
    taker_token_symbol: takerToken.symbol,
    maker_token_amount: Number(sold),
    taker_token_amount: Number(bought),
    keyword: '',
    gasFee: fee.toNumber(),
  });
  return false;
}

/**
 * Starts the form afresh after signing: the quote subscriptions end, the list of orders is
 * reloaded, and amounts and orders are cleared. The new quote is requested last, so that it works
 * from the cleared state.
 */
function onSignComplete(trade: Trade, executeTxHash: string): void {
  addQuandrelBreadcrumb('sign completed');
  getStompClient()?.unSubscribeAll();
  trade.parts.rollingOrders.current?.getRecords();
  trade.setState({
    ...NO_AMOUNTS,
    makerOrder: null,
    order: null,
    inLastOrderProcessing: false,
    executeTxHash,
  });
  updateRateAndPriceDebounce(trade);
}

/**
 * Drops the order but keeps the amounts, so the user can try again. Unlike onSignCancel it leaves
 * inLastOrderProcessing untouched.
 */
function onSignInterrupted(trade: Trade): void {
  addQuandrelBreadcrumb('Sign Interrupted');
  trade.setState({ makerOrder: null });
  updateRateAndPriceDebounce(trade);
}

function onSignCancel(trade: Trade): void {
  addQuandrelBreadcrumb('user cancel sign');
  trade.setState({ makerOrder: null, inLastOrderProcessing: false });
  updateRateAndPriceDebounce(trade);
}

/** The order sheet asks this before it signs an order that the exchange sends. */
const validateForExchangeAsync = (trade: Trade, order: OrderToValidate): Promise<boolean> => {
  // Read when the sheet asks and not when it was opened, so gas limit and sending mode are those
  // of the moment of signing.
  const state = trade.getState();
  return validateTradeAsync(state, {
    ...order,
    gasLimit: state.gasLimit,
    chainId: order.currentNetwork.chainId,
    getEstimatedGasLimit,
    allowanceArea: trade.parts.allowanceArea.current,
    sendOrderMode: getSendMode(state),
  });
};

/**
 * Tokens and amounts are copied from the checked state, so later typing doesn't reach them. The
 * callbacks hold the trade instead and read or change its current state. An empty payee address is
 * replaced by the wallet's own.
 */
function openOrderSheet(trade: Trade, state: FilledState, costs: OwnCosts, source: string): void {
  const { currentWallet, chainId } = getTrader();
  const { makerToken, takerToken, operateInputMode, makerTokenAmountUnit, takerTokenAmountUnit } = state;
  const passProps: QuandrelSignFlowParams = {
    makerToken,
    takerToken,
    operateInputMode,
    makerTokenAmountUnit,
    takerTokenAmountUnit,
    ...costs,
    xChainReceiver: state.xChainReceiver,
    payeeAddress: state.payeeAddress || currentWallet.address,
    rate: state.rate,
    slippage: selectQuandrelLatestOrUserUpdatedSlippageConfig().default,
    sendOrderMode: getSendMode(state),
    source,
    currentWallet,
    chainId,
    allowanceArea: trade.parts.allowanceArea.current,
    isNewOrderResponded: () => isNewOrderResponded(trade),
    getRefusal: () => getRefusal(trade),
    // The sheet doesn't know the trade, so each callback here supplies it as the first argument.
    handleRateAndOrderUpdate: (error, lastOrder) => handleRateAndOrderUpdate(trade, error, lastOrder),
    setInLastOrderProcessingFn: (isProcessing) => setInLastOrderProcessing(trade, isProcessing),
    validateForExchangeAsync: (order) => validateForExchangeAsync(trade, order),
    onSignComplete: (executeTxHash) => onSignComplete(trade, executeTxHash),
    onSignInterrupted: () => onSignInterrupted(trade),
    onSignCancel: () => onSignCancel(trade),
  };
  NavigationService.navigate({
    screen: 'QuandrelSignFlowModal',
    childScreen: 'QuandrelSignFlow',
    passProps,
  });
}

/** The payee counts once its field has been left, which a press on a phone doesn't do by itself. */
async function leavePayeeInput({ parts }: Trade): Promise<void> {
  const field = parts.payeeInput.current;
  // Without focus there is nothing to commit, and the confirm goes on without the delay.
  if (!field?.isFocused()) return;
  field.blur();
  await delay(BLUR_TAKES);
}

async function confirm(trade: Trade, source: string): Promise<void> {
  addQuandrelBreadcrumb('user confirm exchange');
  // Has to come before isReady, which reads the payee address from the state.
  await leavePayeeInput(trade);
  if (!isReady(trade)) return;
  // Only after isReady has passed, as it may have focused a field to show what is missing, and
  // closing the keyboard would undo that.
  dismissKeyboardForValidation(trade);

  // Recorded before the gas estimate, the first long wait, so that changes made during it are
  // noticed.
  const choice = await readChoice(trade);
  // Whoever goes on typing or leaves the screen has not confirmed what it shows now.
  const isStillMeant = async () => (await readChoice(trade)) === choice && getActiveTrade() === trade;
  const gasLimits = await getEstimatedGasLimits(trade.getState());
  if (!(await isStillMeant())) return;
  // Read again after the wait: the choice is the same, but quotes may have changed the other
  // amount, the rate or the order.
  const { makerToken, takerToken, xChainReceiver, ...latest } = trade.getState();
  if (!makerToken || !takerToken) return;
  const state = { ...latest, makerToken, takerToken, xChainReceiver: xChainReceiver.trim() };

  const isTorvi = isTorviWallet(getTrader().currentWallet.source);
  // If the allowance area isn't mounted, no approval is assumed to be needed.
  const needApprove = trade.parts.allowanceArea.current?.currentNeedApprove({ isTorvi }) ?? false;
  const costs = { gasLimits, needApprove };
  if (getSendMode(state) === SendOrderModes.SendOrderByRelayer) {
    if (!(await canRelay(trade, state))) return;
    track('quandrel_iex$instanttrade', { to: 'quandrel_iex_instanttrade' });
  } else if (!(await canSendItself(trade, state, costs))) return;
  // The checks above wait as well, so the choice is compared once more right before the sheet
  // opens.
  if (!(await isStillMeant())) return;

  updateRateAndPriceDebounce(trade);
  openOrderSheet(trade, state, costs, source);
}

/** Checks what can be checked without an order, then opens the order sheet. */
export async function handleConfirmBtn(trade: Trade, source = 'tab'): Promise<void> {
  // No await stands between this test and the setState below, so a second press can't slip in
  // between them.
  if (trade.getState().isConfirming) return;
  trade.setState({ isConfirming: true });
  try {
    // The await keeps the finally block from running until the confirm has ended. An error still
    // reaches the caller, but the button works again.
    await confirm(trade, source);
  } finally {
    trade.setState({ isConfirming: false });
  }
}
