import { messageOf } from '@/base/text';
import { t, tt } from '@/i18n/translate';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { selectIdentity } from '@/store/wallets/walletSelectors';
import { Toast } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService, type NavTarget } from '@/ui/navigation/NavigationService';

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
    const { identifier } = selectIdentity();
    const { mnemonic } = await legacyKeyStore.exportIdentity({ identifier, password });
    void Toast.hide();
    NavigationService.navigateWithoutThrottle(getScreen(mnemonic));
  } catch (error) {
    tellFailure(error);
  }
}
