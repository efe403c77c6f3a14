/*
 * Exports the identity's phrase with the password and hands it straight to a screen built by the
 * caller, without storing it here. Errors, including a refused password, end in an alert rather
 * than reaching the caller.
 */
import { messageOf } from '@/base/text';
import { t, tt } from '@/i18n/translate';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { selectIdentity } from '@/store/wallets/walletSelectors';
import { Toast } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import type { NavTarget } from '@/ui/navigation/navTarget';
import type { Page } from '@/ui/navigation/usePage';

/** Takes the loading notice away and says what went wrong. */
export function tellFailure(error: unknown): void {
  void Toast.hide();
  showAlert(null, tt(messageOf(error)));
}

/** Opens a screen with the identity's phrase. */
export async function exportPhrase(
  password: string,
  page: Page,
  getScreen: (mnemonic: string) => NavTarget,
): Promise<void> {
  try {
    const { identifier } = selectIdentity();
    const exporting = () => legacyKeyStore.exportIdentity({ identifier, password });
    const { mnemonic } = await page.during(t('exporting'), exporting);
    // The export takes a while. If the page was left meanwhile, the phrase must not appear on top
    // of another screen.
    if (page.isOpen()) NavigationService.navigateWithoutThrottle(getScreen(mnemonic));
  } catch (error) {
    if (page.isOpen()) tellFailure(error);
  }
}
