import { isValidDomain, isValidURL } from '@/base/validators';
import { DAppFlowRegistry } from '@/features/Dapp/flows/DAppFlowRegistry';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { DEEPLINKS } from '@/store/dapps/constants';
import { addSearchHistory } from '@/store/dapps/dappActions';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { toScanner } from '@/ui/navigation/toScanner';
import { isWalletConnectLink } from '@/wallet/walletConnect/links';
import { navigationToWalletConnect } from '@/wallet/walletConnect/navigationToWalletConnect';
import { mayBeSecret } from './secretTexts';

export const goSearch = (keyword: string): void =>
  NavigationService.navigate({ screen: 'DappSearch', passProps: { keyword } });

/** Opens what a scanned text names: a connection, a page, or else the search for it. */
export function handleScan(text: string, currentWallet?: WalletRecord): void {
  if (isWalletConnectLink(text)) {
    navigationToWalletConnect(text, currentWallet, DEEPLINKS.ORIGIN_VELMORA_DAPP_BROWSER);
    track('scan_result', { scheme: 'WalletConnect' });
    return;
  }
  const url = isValidDomain(text) ? `https://${text}` : text;
  const isSecret = mayBeSecret(url);
  track('scan_result', { scheme: 'DApp', from: 'Discovery', ...(!isSecret && { url }) });
  if (isValidURL(url)) {
    NavigationService.navigate({ screen: 'DappView', passProps: { url, from: 'Scan' } });
    addSearchHistory({ keyword: url });
  } else goSearch(isSecret ? '' : text);
}

/** Scans a code for the DApp browser. Requests of an EOS app start their own flow; the rest goes to `onText`. */
export const openDiscoveryScanner = (
  onText: (text: string) => void,
  currentWallet: WalletRecord,
  currentNetwork: NetworkRecord,
): Promise<void> =>
  toScanner({
    type: 'callback',
    scanCallback: (text) => {
      if (!text) throw new Error(t('scan_valid_address_or_dapp'));
      const isRequest = DAppFlowRegistry.isDAppProtocol(text);
      if (isRequest) track('scan_result', { scheme: 'DAppProtocol', from: 'Discovery', url: text });
      NavigationService.pop();
      if (isRequest) DAppFlowRegistry.enterFlow(text, { currentWallet, currentNetwork });
      else onText(text);
    },
  });
