/*
 * Opens the EOS migration screen for a wallet, at once if its new public keys are already
 * exported. Otherwise it asks for the password, has the legacy key store derive the keys, saves
 * the result in the store and only then opens the screen.
 */
import { showAlert } from '@/app/base/showAlert';
import { genWalletId } from '@/app/models/ids';
import type { WalletRecord } from '@/app/models/types';
import { NavigationService } from '@/app/navigation/NavigationService';
import { dispatch } from '@/app/store/storeAccessor';
import { t, tt } from '@/i18n/translate';
import { Toast } from '@/libs/eui';
import { passwordPrompt } from '@/libs/eui/dialog/showPrompt';
import { legacyKeyStore } from '@/wallet/keyStore/legacy';
import { isNewPublicKeysExported } from '@/wallet/records/sources';
import { updateWallet } from '@/wallet/records/walletActions';

const openMigration = (wallet: WalletRecord) =>
  NavigationService.navigateWithoutThrottle({ screen: 'EosMigrateAccount', passProps: { wallet } });

async function deriveNewKeys(wallet: WalletRecord, password: string): Promise<void> {
  Toast.loading(t('loading'));
  try {
    const { fileId = '', chainType } = wallet;
    const answer = await legacyKeyStore.migrateEOSDerivingToMnemonicPath({ id: fileId, password });
    // The key store knows an account's name only when it was told.
    const address = answer.address || wallet.address;
    // The address and id come after the spread so that they win over the key store's answer. The
    // id is generated from the chain type and address, so it has to be worked out once the address
    // is settled.
    const changes = { ...answer, address, id: genWalletId(chainType, address) };
    dispatch(updateWallet(changes));
    void Toast.hide();
    // The wallet argument still holds the old record, so the changes are merged in for the screen.
    openMigration({ ...wallet, ...changes });
  } catch (error) {
    // The loading notice goes on both paths, or it would stay up behind the alert.
    void Toast.hide();
    showAlert('', tt(error instanceof Error ? error.message : error));
  }
}

/** Leads an EOS account to the keys of the standard path, which an identity's wallet may have to derive first. */
export function toMigrate(wallet: WalletRecord): void {
  if (isNewPublicKeysExported(wallet)) openMigration(wallet);
  else passwordPrompt(t('wallet_password'), '', (password) => void deriveNewKeys(wallet, password));
}
