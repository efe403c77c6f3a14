import type { DAppBridge } from '@/features/Dapp/bridge/types';
import { DEEPLINKS } from '@/store/dapps/constants';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { openLink } from '@/ui/navigation/links';
import { isWalletConnectLink } from '@/wallet/walletConnect/links';
import { navigationToWalletConnect } from '@/wallet/walletConnect/navigationToWalletConnect';
import { DAppFlowBase } from './DAppFlowBase';
import { DAppFlowRegistry } from './DAppFlowRegistry';
import { describePage } from './dappAction';

/**
 * Opens a link of the app's own that a page leads to, once the user has agreed. Through the system it would come back
 * as anybody's, as often as the page likes. Fails with "user_canceled".
 */
export async function openPageLink(
  url: string,
  bridge: DAppBridge,
  currentWallet: WalletRecord,
  currentNetwork: NetworkRecord,
): Promise<void> {
  const page = { ...describePage(bridge), currentWallet, currentNetwork };
  await new DAppFlowBase({
    ...page,
    flowType: 'webview',
    chainType: currentWallet.chainType,
    ask: bridge.ask,
  }).askToOpenLink();
  if (DAppFlowRegistry.isDAppProtocol(url)) DAppFlowRegistry.enterFlow(url, page);
  else if (isWalletConnectLink(url))
    navigationToWalletConnect(url, currentWallet, DEEPLINKS.ORIGIN_VELMORA_DAPP_BROWSER);
  else openLink(url, currentWallet, currentNetwork);
}
