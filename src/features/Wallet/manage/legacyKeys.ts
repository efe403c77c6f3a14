import { messageOf } from '@/base/text';
import { t, tt } from '@/i18n/translate';
import { legacyKeyStore } from '@/native/bridges/legacy';
import type { WalletRecord } from '@/store/models/types';
import type { EosPendingAccount } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { isNewPublicKeysExported } from '@/store/wallets/sources';
import { createEosPendingAccount, deleteEosPendingAccount } from '@/store/wallets/walletActions';
import { Toast } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { passwordPrompt } from '@/ui/dialog/showPrompt';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { toMigrate } from './toMigrate';

type OnReady = (account: EosPendingAccount) => void;

/** Leads a key pair without an account to one. */
export const goAccountSwitch = (eosPendingAccount: EosPendingAccount): void =>
  NavigationService.navigate({
    screen: 'EosAccountSwitch',
    passProps: { action: 'landing', eosPendingAccount },
  });

/** Offers the newer keys to an account. */
export const goMigrate = (wallet: WalletRecord): void =>
  showAlert(t('upgrade_public_keys'), t('upgrade_public_keyys_before_register_account'), [
    { text: t('cancel'), style: 'cancel' },
    { text: t('confirm'), onPress: () => toMigrate(wallet) },
  ]);

async function deriveAnew(account: EosPendingAccount, password: string): Promise<EosPendingAccount> {
  const { id, publicKeys } = await legacyKeyStore.migrateEOSDerivingToMnemonicPath({
    id: account.fileId,
    password,
  });
  const derived = { ...account, id, fileId: id, publicKeys };
  dispatch(deleteEosPendingAccount(account.fileId));
  dispatch(createEosPendingAccount(derived));
  return derived;
}

/** Gives a key pair without an account the newer keys. */
export function migrateEOSPendingAccountDerivingPath(account: EosPendingAccount, onReady?: OnReady): void {
  passwordPrompt(t('new_eos_wallet'), t('type_wallet_password_please'), async (password) => {
    const notice = Toast.loading(t('loading'));
    try {
      const derived = await deriveAnew(account, password);
      await notice.hide();
      onReady?.(derived);
    } catch (error) {
      await notice.hide();
      showAlert(null, tt(messageOf(error)));
    }
  });
}

/** Whether the keys must be derived anew before an account is registered for them, and the step that does it. */
export function needLegacyPublicKeyHandle(
  { source, publicKeys, address }: Partial<WalletRecord>,
  onReady?: OnReady,
): { result: boolean; callback: OnReady } {
  if (isNewPublicKeysExported({ source, publicKeys })) return { result: false, callback: () => {} };
  return {
    result: true,
    callback: address
      ? (wallet) => goMigrate(wallet as WalletRecord)
      : (account) => migrateEOSPendingAccountDerivingPath(account, onReady),
  };
}
