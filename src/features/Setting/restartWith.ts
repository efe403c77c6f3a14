import { messageOf } from '@/base/text';
import { t, tt } from '@/i18n/translate';
import { tokenWidget } from '@/native/nativeModules';
import { selectCurrencyWithUnit } from '@/store/deviceSelectors';
import { Toast } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';

let isRunning = false;

/** Stores new preferences and draws the whole app anew with them; a failure is told and changes no more. */
export async function restartWith(store: () => Promise<void>): Promise<void> {
  if (isRunning) return;
  isRunning = true;
  Toast.loading(t('loading'));
  try {
    await store();
    const { unit, symbol } = selectCurrencyWithUnit();
    void tokenWidget.refreshCurrency(unit, symbol);
    await Toast.hide();
    NavigationService.restartApp();
  } catch (error) {
    await Toast.hide();
    showAlert('', tt(messageOf(error)));
  } finally {
    isRunning = false;
  }
}
