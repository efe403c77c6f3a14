import { captureQuandrelException, doNothing } from '@/base/errorReporter';
import { fromDecimalToUnit } from '@/base/format/numbers';
import { messageOf } from '@/base/text';
import { matchEthSendMsg } from '@/chains/failures/sendErrors';
import { placeOrderOrApproveSwapAsync } from '@/features/Exchange/orders/signing/placeOrder';
import { signHandlerAsync } from '@/features/Exchange/orders/signing/signHandler';
import type { SignedOrder } from '@/features/Exchange/orders/signing/types';
import { getNonceAndGasPrice } from '@/features/Exchange/rules/nonceAndGasPrice';
import { SendOrderModes } from '@/features/Exchange/rules/sendOrderModes';
import { validateOrderSendBySelf } from '@/features/Exchange/rules/validateTrade';
import { connectTorvi } from '@/features/HardWallet/connectTorvi';
import { alertError } from '@/features/HardWallet/gate';
import { SafetyMode } from '@/features/SignFlow/safetyMode';
import { handleBiometryAuthError, isKeyLost } from '@/features/SignFlow/steps/biometryErrors';
import { getDerivedKey } from '@/features/SignFlow/steps/derivedKey';
import { t, tt } from '@/i18n/translate';
import { deviceInfo } from '@/platform/deviceInfo';
import { track } from '@/services/analytics/analytics';
import { updateQuandrelConfig } from '@/services/exchange/refreshes';
import { getUSDTWorth } from '@/services/exchange/usdtWorth';
import { selectBiometricMode } from '@/store/deviceSelectors';
import { showAlert } from '@/ui/dialog/showAlert';
import { showPrompt } from '@/ui/dialog/showPrompt';
import { Toast } from '@/ui/toast/Toast';
import type { Offer } from './askForOrder';
import { getGasFee } from './minerFee';
import type { OrderSheet } from './useOrderSheet';

/** What one press confirms. */
interface Attempt {
  sheet: OrderSheet;
  offer: Offer;
  password: string;
  useDerivedKey: boolean;
  nonce?: string;
  /** In whole units. */
  sold: string;
  bought: string;
}

function makeAttempt(sheet: OrderSheet, offer: Offer, password: string, useDerivedKey: boolean): Attempt {
  const { makerToken, takerToken } = sheet.params;
  const { takerAssetAmount, makerAssetAmount } = offer.order;
  return {
    sheet,
    offer,
    password,
    useDerivedKey,
    nonce: getNonceAndGasPrice(sheet.wallet.address).nonce,
    sold: fromDecimalToUnit(takerAssetAmount, makerToken.decimal).toFixed(),
    bought: fromDecimalToUnit(makerAssetAmount, takerToken.decimal).toFixed(),
  };
}

async function trackEnd({ sheet, useDerivedKey, sold, bought }: Attempt, message?: string): Promise<void> {
  const { makerToken, takerToken, source = 'tab' } = sheet.params;
  const amounts = { makerTokenAmountUnit: sold, takerTokenAmountUnit: bought };
  track('quandrel_iex_instanttrade$complete', {
    is_success: message === undefined,
    ...(message !== undefined && { message }),
    maker_token_amount: Number(sold),
    taker_token_amount: Number(bought),
    usdt_amount: await getUSDTWorth({ makerToken, takerToken, ...amounts }),
    is_derivedkey: useDerivedKey,
    maker_token_symbol: makerToken.symbol,
    taker_token_symbol: takerToken.symbol,
    allowance_type: useDerivedKey ? selectBiometricMode() : sheet.safetyMode,
    source,
  });
}

function validate(attempt: Attempt): Promise<boolean> {
  const { sheet, offer, nonce, sold, bought, useDerivedKey } = attempt;
  const { params, wallet, network } = sheet;
  const { makerToken, takerToken, sendOrderMode, allowanceArea } = params;
  if (sendOrderMode !== SendOrderModes.SendOrderByRelayer) {
    return validateOrderSendBySelf({
      allowanceArea,
      makerToken,
      nonce,
      sendOrderMode,
      chainId: network.chainId,
      currentWallet: wallet,
      makerTokenAmountUnit: sold,
      getMinerFee: async () => getGasFee(offer),
    });
  }
  return params.validateForExchangeAsync({
    makerToken,
    takerToken,
    nonce,
    useDerivedKey,
    ...offer.fees,
    currentWallet: wallet,
    currentNetwork: network,
    makerTokenAmountUnit: sold,
    takerTokenAmountUnit: bought,
    makerOrder: offer.order,
    operateInputMode: params.operateInputMode,
    validateOrder: true,
    xChainReceiver: params.xChainReceiver,
    errorTrackLogCallback: (message) => void trackEnd(attempt, message),
  });
}

/** A hardware wallet is at work until it has answered: the sheet asks before it lets the user leave. */
async function sign(attempt: Attempt, derivedKey: string): Promise<SignedOrder> {
  const { sheet, offer, nonce, password } = attempt;
  const { params, wallet, network, setLoadingStatus } = sheet;
  const { makerToken, takerToken, xChainReceiver, payeeAddress, slippage, sendOrderMode } = params;
  const { order, fees, approveFees, needApprove, seals } = offer;
  if (sheet.safetyMode === SafetyMode.torvi) setLoadingStatus('signing');
  try {
    return await signHandlerAsync({
      params: {
        makerToken,
        takerToken,
        nonce,
        xChainReceiver,
        payeeAddress,
        slippage,
        ...fees,
        approveFees,
        makerOrder: order,
        refuelAndNeedApprove: { needApprove },
      },
      password,
      derivedKey,
      sendOrderMode,
      seals,
      currentWallet: wallet,
      currentNetwork: network,
    });
  } finally {
    setLoadingStatus('initial');
  }
}

async function place({ sheet, offer }: Attempt, signed: SignedOrder): Promise<string> {
  if (sheet.isExpired()) throw new Error('order_expired');
  const { rate, sendOrderMode, makerToken, takerToken } = sheet.params;
  Toast.loading(t('sending'));
  await placeOrderOrApproveSwapAsync({ ...signed, rate: String(rate), sendOrderMode }).catch((error) => {
    const isForWantOfEther = offer.lacksEther && matchEthSendMsg(error).message === 'insufficient_funds';
    throw isForWantOfEther ? new Error('first_sale_needs_eth') : error;
  });
  if (signed.approvalTx) {
    track('quandrel_iex_approve_and_swap', {
      maker_token_symbol: makerToken.symbol,
      taker_token_symbol: takerToken.symbol,
      origin: 'quandrel',
    });
  }
  await Toast.hide();
  return signed.order.executeTxHash;
}

function tellDeviceError(error: unknown): void {
  if (messageOf(error) === 'torvi_user_not_confirmed') Toast.info(t('torvi_user_not_confirmed'));
  else alertError(error);
}

function tellPlaceError(error: unknown): void {
  showAlert(null, tt(messageOf(error)));
  captureQuandrelException(error);
}

/** Signs and places the order; resolves to its hash, or to nothing when the attempt has ended before that. */
async function handleExchangeAsync(attempt: Attempt): Promise<string | undefined> {
  const { sheet, useDerivedKey } = attempt;

  /** Nothing is told to a user who has closed the sheet. */
  const orTell = <Result>(step: Promise<Result>, tell: (error: unknown) => void) =>
    step.catch(async (error) => {
      await Toast.hide();
      if (!sheet.isClosed()) tell(error);
      void trackEnd(attempt, messageOf(error));
      return undefined;
    });
  const tellBiometryError = (error: unknown) =>
    handleBiometryAuthError(error, () => askPassword(sheet), doNothing, sheet.wallet);
  const tellSignError = (error: unknown) => {
    if (sheet.safetyMode === SafetyMode.torvi) tellDeviceError(error);
    // The password may have been changed since the key was derived from it.
    else if (useDerivedKey && isKeyLost(error)) tellBiometryError(error);
    else showAlert(null, tt(messageOf(error)));
  };

  if (sheet.safetyMode !== SafetyMode.torvi) Toast.loading(t('signing'));
  const derivedKey = useDerivedKey ? await orTell(getDerivedKey(sheet.wallet), tellBiometryError) : '';
  if (derivedKey === undefined || sheet.isClosed()) return undefined;
  const signed = await orTell(sign(attempt, derivedKey), tellSignError);
  if (!signed || sheet.isClosed()) return undefined;
  return orTell(place(attempt, signed), tellPlaceError);
}

async function handleConfirmTrade(attempt: Attempt): Promise<void> {
  const { sheet } = attempt;
  const { onSignComplete, onSignInterrupted } = sheet.params;
  await Toast.hide();
  if (sheet.isClosed()) return;
  if (sheet.isExpired()) return showAlert(null, t('order_expired'));
  if (!(await validate(attempt))) return sheet.close();

  const executeTxHash = await handleExchangeAsync(attempt);
  if (!executeTxHash) {
    if (sheet.isClosed()) await Toast.hide();
    return onSignInterrupted();
  }
  sheet.showStatus(executeTxHash);
  onSignComplete(executeTxHash);
  void trackEnd(attempt);
}

/** Signs and places the order that the sheet shows, once for all presses that come meanwhile. */
export async function handleConfirmTradeWrap(
  sheet: OrderSheet,
  password: string,
  { useDerivedKey = false }: { useDerivedKey?: boolean } = {},
): Promise<void> {
  const { offer, params, wallet } = sheet;
  if (!offer || sheet.isClosed() || !sheet.lock()) return;
  try {
    track('quandrel_iex_instanttrade_next', { actionType: 'click' });
    Toast.loading(t('loading'));
    await updateQuandrelConfig();
    if (sheet.safetyMode === SafetyMode.torvi && !(await connectTorvi(wallet))) return;
    await handleConfirmTrade(makeAttempt(sheet, offer, password, useDerivedKey));
  } catch (error) {
    captureQuandrelException(error);
    await Toast.hide();
    if (!sheet.isClosed()) showAlert(null, tt(messageOf(error)));
    params.onSignInterrupted();
  } finally {
    sheet.unlock();
  }
}

/** These versions of Android never tell that their animations have ended. */
const HASTY_API_LEVELS = [31, 32];

export function askPassword(sheet: OrderSheet): void {
  if (sheet.isExpired()) {
    showAlert(null, t('order_expired'));
    return;
  }
  showPrompt({
    title: t('wallet_password'),
    message: '',
    isSecure: true,
    runAfterInteractionsWhenMount: !HASTY_API_LEVELS.includes(deviceInfo.getApiLevel()),
    onConfirm: (password) => void handleConfirmTradeWrap(sheet, password),
  });
}
