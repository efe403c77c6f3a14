import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { Toast } from '@/ui/toast/Toast';

/** Reports what happens on the pages of one version, about one peer. */
export const makeReport =
  (type: 'wc1.0' | 'wc2.0', peer?: { name: string; url: string }) =>
  (event: string, params: object = {}): void => {
    const { caip2 } = selectNetworkByWallet(selectCurrentWallet());
    track(`wallet_connect_${event}`, {
      actionType: 'click',
      type,
      caip2,
      ...(peer && { title: peer.name, url: peer.url }),
      ...params,
    });
  };

export function tellConnectFailed(message: string, leave: () => void = NavigationService.popToTop): void {
  showAlert(t('connect_failed'), message, [{ text: t('confirm'), onPress: leave }]);
}

/** Tells what has happened to the connection. */
export const tellState = (type: 'success' | 'info', message: string): void =>
  void Toast.show({ type, align: 'top', duration: 3000, message });

const LEAVING_MS = 300;

/** Leaves the page of a session that has ended. */
export function leaveEndedSession(): void {
  NavigationService.popToTop();
  setTimeout(() => tellState('info', `WalletConnect ${t('disconnected')}`), LEAVING_MS);
}
