import type { DEEPLINKS } from '@/store/dapps/constants';
import type { WalletRecord } from '@/store/models/types';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { isVersion2 } from './links';
import { cacheOrigin } from './redirect';
import { isUsed } from './usedLinks';

/** Opens what serves a WalletConnect link, whichever way it came. */
export function navigationToWalletConnect(
  uri: string,
  wallet: WalletRecord | undefined,
  origin: DEEPLINKS,
): void {
  if (isUsed(uri)) return;
  cacheOrigin(origin);
  if (isVersion2(uri)) {
    NavigationService.navigate({ screen: 'WCConnectScreen', passProps: { uri } });
    return;
  }
  NavigationService.navigate({
    screen: 'WalletConnectNewSession',
    passProps: { uri, currentWallet: wallet ?? selectCurrentWallet(), requestOriginatedFrom: origin },
  });
}
