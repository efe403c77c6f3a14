import { messageOf } from '@/base/text';
import { t, tt } from '@/i18n/translate';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { genWalletId } from '@/store/models/ids';
import type { WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { isNewPublicKeysExported } from '@/store/wallets/sources';
import { updateWallet } from '@/store/wallets/walletActions';
import { Toast } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { passwordPrompt } from '@/ui/dialog/showPrompt';
import { NavigationService } from '@/ui/navigation/NavigationService';

const openMigration = (wallet: WalletRecord) =>
  NavigationService.navigateWithoutThrottle({ screen: 'EosMigrateAccount', passProps: { wallet } });

async function deriveNewKeys(wallet: WalletRecord, password: string): Promise<void> {
  const notice = Toast.loading(t('loading'));
  try {
    const { fileId = '', chainType } = wallet;
    const answer = await legacyKeyStore.migrateEOSDerivingToMnemonicPath({ id: fileId, password });
    // The key store knows an account's name only when it was told.
    const address = answer.address || wallet.address;
    const changes = { ...answer, address, id: genWalletId(chainType, address) };
    dispatch(updateWallet(changes));
    void notice.hide();
    openMigration({ ...wallet, ...changes });
  } catch (error) {
    void notice.hide();
    showAlert('', tt(messageOf(error)));
  }
}

/** Leads an EOS account to the keys of the standard path, which an identity's wallet may have to derive first. */
export function toMigrate(wallet: WalletRecord): void {
  if (isNewPublicKeysExported(wallet)) openMigration(wallet);
  else passwordPrompt(t('wallet_password'), '', (password) => void deriveNewKeys(wallet, password));
}
