import { isEos } from '@/base/chainTypes';
import { eventBus } from '@/base/eventBus';
import { t, tt } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { updateWallet } from '@/store/wallets/walletActions';
import { showAlert } from '@/ui/dialog/showAlert';

declare module '@/base/eventBus' {
  interface AppEvents {
    'SignFlow/walletUpdated': [walletId: string];
  }
}

/** The key store has no derived key that fits the wallet any more. */
export const isKeyLost = (error: unknown): boolean =>
  ['keystore_key_error', 'keychain_item_not_found'].includes((error as Error).message);

/** Tells why biometric signing failed, and offers the password. */
export function handleBiometryAuthError(
  error: unknown,
  askPassword: () => void,
  closeSheet: () => void,
  wallet?: WalletRecord | null,
): void {
  const { message } = error as Error;
  if (wallet && isKeyLost(error)) {
    dispatch(updateWallet({ id: wallet.id, enableDK: false }));
    eventBus.emit('SignFlow/walletUpdated', wallet.id);
  }

  const cancel = { text: t('cancel'), style: 'cancel' } as const;
  const input = { text: t('input_password'), onPress: askPassword };
  const leave = { text: t('confirm'), onPress: closeSheet };
  if (message === 'biometrics_password') askPassword();
  else if (message === 'biometrics_auth_failed') {
    showAlert(null, t('biometrics_auth_failed_pls_use_password'), [cancel, input]);
  } else if (message === 'biometrics_cancel') {
    showAlert(null, t('confirm_to_exit'), [{ ...input, style: 'cancel' }, leave]);
  } else if (message === 'biometrics_timeout' && isEos(wallet?.chainType)) {
    showAlert(null, t('biometrics_timeout_pls_restart'), [leave]);
  } else showAlert(null, tt(message), [cancel, input]);
}
