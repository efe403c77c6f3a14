import { addParams } from '@/base/url';
import { t } from '@/i18n/translate';
import { selectLocale } from '@/store/deviceSelectors';
import type { WalletRecord } from '@/store/models/types';
import type { LinkPair } from '@/store/remoteConfig/types';
import type { EosPendingAccount } from '@/store/state';
import { isNewPublicKeysExported } from '@/store/wallets/sources';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';

// Stands in for the EOS account screens (components/Eos/accounts) and the DApp browser (components/Dapp,
// components/WalletConnect) until the app has them; each takes its lines away.

/** The reasons with which a page refuses a wallet that was picked for it. */
export const CANCEL_SWITCH_WALLET_ERROR_MESSAGE = 'The user cancelled switch the wallet';
export const SWITCH_TO_WRONG_WALLET_ERROR_MESSAGE = 'Switching to the wrong wallet';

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

/** Opens a page about the hardware wallet in the user's language. */
export function redirectToTorviConfigLinks(links?: Partial<LinkPair>): void {
  const link = selectLocale().includes('zh') ? links?.zh : links?.en;
  if (!link) return;
  const url = addParams({ url: link, params: { title: 'Torvi' } });
  NavigationService.navigate({ screen: 'DappView', passProps: { url } });
}
