/*
 * Handles the taps on a trade's settings: how it is sent, who is paid, and the hints and terms
 * around that. State changes come first, so that the screen follows at once, and what must outlast
 * the screen goes to storage without being waited for. The badge decides whether the settings icon
 * opens the settings or their introduction.
 */
import { storage } from '@/base/storage';
import type { SendOrderMode } from '@/features/Exchange/rules/sendOrderModes';
import { sendOrderModesIntroModal } from '@/features/Exchange/settings/SendOrderModesIntroModal';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { updateQuandrelTerms } from '@/store/localData/globalSetters';
import { dismissKeyboard } from './amountInput';
import { updateRateAndPriceDebounce } from './liveQuote';
import type { Trade } from './trade';

const { SEND_ORDER_MODE, SEND_ORDER_MODES_BADGE, SEND_ORDER_MODES_TOOLTIP } = storage.KEYS;
/** Until the terms' page has gone: accepting them changes what is below it. */
const PAGE_CLOSES_IN = 500;

export function setSendOrderMode(trade: Trade, sendOrderMode: SendOrderMode): void {
  trade.setState({ sendOrderMode });
  void storage.setItem(SEND_ORDER_MODE, sendOrderMode);
  // Comes after the state holds the new mode, since the question is built from the state.
  updateRateAndPriceDebounce(trade);
}

export function setPayeeInputVisible(trade: Trade, payeeInputVisible: boolean): void {
  // Hiding the field also empties it, so an address that can't be seen isn't left in the trade;
  // showing it changes no address.
  trade.setState({ payeeInputVisible, ...(!payeeInputVisible && { payeeAddress: '' }) });
}

function dismissBadge(trade: Trade): void {
  trade.setState({ showBadge: false });
  void storage.setItem(SEND_ORDER_MODES_BADGE, '1');
}

export function dismissPopover(trade: Trade): void {
  trade.setState({ showPopover: '' });
  void storage.setItem(SEND_ORDER_MODES_TOOLTIP, '1');
}

export function handleOpenQuandrelConfigModal(trade: Trade): void {
  trade.setState({ showQuandrelConfig: true });
  track('quandrel_iex$setting');
}

export function handleCloseQuandrelConfigModal(trade: Trade): void {
  trade.setState({ showQuandrelConfig: false });
  // Having seen the settings once is enough: the icon opens them directly from then on.
  dismissBadge(trade);
}

/** Who hasn't seen the choice of who sends a trade is introduced to it first. */
export function handleClickConfigIcon(trade: Trade): void {
  dismissKeyboard(trade);
  if (!trade.getState().showBadge) {
    handleOpenQuandrelConfigModal(trade);
    return;
  }
  sendOrderModesIntroModal.show({
    // Confirming leaves the badge until the settings close, while learning more clears it at once.
    handleConfirm: () => handleOpenQuandrelConfigModal(trade),
    handleLearnMore: () => dismissBadge(trade),
  });
  track('quandrel_iex_upgrade', { keyword: t('send_order_intro_title'), actionType: 'view' });
}

export const handleTermsClose = (trade: Trade): void => trade.setState({ termsModalVisible: false });

export function handleTermsConfirm(trade: Trade): void {
  trade.setState({ termsModalVisible: false });
  setTimeout(() => updateQuandrelTerms({ agree: true }), PAGE_CLOSES_IN);
}
