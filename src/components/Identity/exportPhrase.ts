/*
 * Exports the identity's recovery phrase with the password and hands it to the caller's getScreen,
 * which decides where to go. A loading notice covers the wait, and tellFailure ends it on errors.
 */
import { showAlert } from '@/app/base/showAlert';
import { messageOf } from '@/app/base/text';
import { NavigationService, type NavTarget } from '@/app/navigation/NavigationService';
import { t, tt } from '@/i18n/translate';
import { Toast } from '@/libs/eui';
import { legacyKeyStore } from '@/wallet/keyStore/legacy';
import { selectIdentity } from '@/wallet/records/walletSelectors';

/** Takes the loading notice away and says what went wrong. */
export function tellFailure(error: unknown): void {
  void Toast.hide();
  showAlert(null, tt(messageOf(error)));
}

/** Opens a screen with the identity's phrase. */
export async function exportPhrase(
  password: string,
  getScreen: (mnemonic: string) => NavTarget,
): Promise<void> {
  Toast.loading(t('exporting'));
  try {
    // Inside the try, so a failure to read the identity is reported like a wrong password.
    const { identifier } = selectIdentity();
    const { mnemonic } = await legacyKeyStore.exportIdentity({ identifier, password });
    void Toast.hide();
    NavigationService.navigateWithoutThrottle(getScreen(mnemonic));
  } catch (error) {
    tellFailure(error);
  }
}
