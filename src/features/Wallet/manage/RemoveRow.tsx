/*
 * Pressing the row deletes the wallet: a watched one directly, another through a password prompt
 * whose answer is handed on to removeWallet. The result picks what follows: when it is falsy the
 * app restarts, else the navigation goes back to its first screen if the page is still open.
 */
import { useRef } from 'react';
import { messageOf } from '@/base/text';
import { SettingButtonItem } from '@/features/Common/SettingItem';
import { t, tt } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import { isWatchingWallet } from '@/store/wallets/sources';
import { showAlert } from '@/ui/dialog/showAlert';
import { passwordPrompt } from '@/ui/dialog/showPrompt';
import { NavigationService } from '@/ui/navigation/NavigationService';
import type { Page } from '@/ui/navigation/usePage';
import { color, StyleSheet } from '@/ui/style';
import { removeWallet } from '@/wallet/accounts/deleteWallet';

/** Removes the wallet, after the question for its password where it has one. */
export function RemoveRow({ wallet, page }: { wallet: WalletRecord; page: Page }) {
  const isWatching = isWatchingWallet(wallet.source);
  // A ref and not state, because a second call within the same render has to see the flag at once.
  // It is cleared in finally, so a removal that failed can be tried again.
  const isRemoving = useRef(false);

  const remove = async (password = '') => {
    if (isRemoving.current) return;
    isRemoving.current = true;
    const work = () => removeWallet(wallet, password);
    try {
      // Only the route with a password runs under page.during and its text; a watched wallet goes
      // without it.
      const areOthersLeft = await (isWatching ? work() : page.during(t('deleting'), work));
      if (!areOthersLeft) NavigationService.restartApp();
      else if (page.isOpen()) NavigationService.popToTop();
    } catch (error) {
      showAlert('', tt(messageOf(error)));
    } finally {
      isRemoving.current = false;
    }
  };
  return (
    <SettingButtonItem
      testID="remove"
      border={false}
      title={t(isWatching ? 'watch_wallet_delete' : 'remove')}
      style={styles.remove}
      onPress={() =>
        isWatching
          ? void remove()
          : passwordPrompt(t('type_password_please'), t('delete_wallet_warning'), remove)
      }
    />
  );
}

const styles = StyleSheet.create({
  remove: { color: color.red },
});
