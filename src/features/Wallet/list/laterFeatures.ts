import { t } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import type { EosPendingAccount } from '@/store/state';
import { isNewPublicKeysExported } from '@/store/wallets/sources';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';

// Stands in for the EOS account screens until the app has them; they take these lines away.

/** Whether the keys of an account must be derived anew first, and the step that does it. */
export function needLegacyPublicKeyHandle(
  account: EosPendingAccount,
  _next: (account: EosPendingAccount) => void,
): { result: boolean; callback: (account: EosPendingAccount) => void } {
  return {
    result: !isNewPublicKeysExported(account as Partial<WalletRecord>),
    callback: () => showAlert('', t('gray_scales_comingsoon')),
  };
}

export const goAccountSwitch = (eosPendingAccount: EosPendingAccount): void =>
  NavigationService.navigate({
    screen: 'EosAccountSwitch',
    passProps: { action: 'landing', eosPendingAccount },
  });
