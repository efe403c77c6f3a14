import { isAppLink } from '@/base/appLinks';
import type { DAppBridge } from '@/features/Dapp/bridge/types';
import { t } from '@/i18n/translate';
import { openUrl } from '@/platform/linking';
import { DEEPLINKS } from '@/store/dapps/constants';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { showAlert } from '@/ui/dialog/showAlert';
import { openLink } from '@/ui/navigation/links';
import { isWalletConnectLink } from '@/wallet/walletConnect/links';
import { navigationToWalletConnect } from '@/wallet/walletConnect/navigationToWalletConnect';
import { DAppFlowBase } from './DAppFlowBase';
import { DAppFlowRegistry } from './DAppFlowRegistry';
import { describePage } from './dappAction';

/**
 * Opens a link to this app or another one that a page leads to, once the user has agreed: pages follow their links by
 * themselves, as often as they like. Through the system the app's own would come back as anybody's. Fails with
 * "user_canceled".
 */
export async function openPageLink(
  url: string,
  bridge: DAppBridge,
  currentWallet: WalletRecord,
  currentNetwork: NetworkRecord,
): Promise<void> {
  const isOwn = isAppLink(url);
  const page = { ...describePage(bridge), currentWallet, currentNetwork };
  await new DAppFlowBase({
    ...page,
    flowType: 'webview',
    chainType: currentWallet.chainType,
    ask: bridge.ask,
  }).askToOpenLink(isOwn);
  if (!isOwn) await openUrl(url).catch(() => showAlert(t('cant_open_link'), url));
  else if (DAppFlowRegistry.isDAppProtocol(url)) DAppFlowRegistry.enterFlow(url, page);
  else if (isWalletConnectLink(url))
    navigationToWalletConnect(url, currentWallet, DEEPLINKS.ORIGIN_VELMORA_DAPP_BROWSER);
  else openLink(url, currentWallet, currentNetwork);
}
