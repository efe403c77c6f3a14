/*
 * Shows an alert with a single button, which runs the caller's callback, if there is one, before
 * it goes back to the first screen.
 */
import { t } from '@/i18n/translate';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';

/** Leaves the page once the user has read it. */
export function tellRequestFailed(onRead?: () => void): void {
  const leave = () => {
    onRead?.();
    NavigationService.popToTop();
  };
  showAlert(t('wallet_connect_request_error_title'), t('wallet_connect_request_error_content'), [
    { text: t('confirm'), onPress: leave },
  ]);
}
