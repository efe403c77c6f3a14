/*
 * Finds the current wallet and its main token, then puts the real receive page in its own place.
 * Until that page comes, it shows a plain surface in the colour of the wallet's network.
 */
import { useEffect } from 'react';
import { View } from 'react-native';
import { isBitcoin } from '@/base/chainTypes';
import { selectThemeByNetwork } from '@/features/Common/networkLooks';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { selectMainAssetTokenByWallet } from '@/store/tokens/tokenSelectors';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';

/** Stands for the receive page of the current wallet where a link or an entry knows no wallet. */
function WalletReceive() {
  const wallet = selectCurrentWallet();
  const theme = selectThemeByNetwork(selectNetworkByWallet(wallet));

  // biome-ignore lint/correctness/useExhaustiveDependencies: it hands over once
  useEffect(() => {
    // A missing main token is passed on as undefined, never as null.
    const token = selectMainAssetTokenByWallet(wallet.id) ?? undefined;
    // Replacing keeps this empty page out of the history, so going back doesn't land on it and
    // hand over again. Only a Bitcoin wallet also gets `receivedToken`.
    NavigationService.replaceWithoutThrottle({
      screen: 'WalletReceive',
      passProps: {
        selectedWallet: wallet,
        selectedAssetToken: token,
        receivedToken: isBitcoin(wallet.chainType) ? token : undefined,
      },
    });
  }, []);

  return <View style={{ flex: 1, backgroundColor: theme }} />;
}

WalletReceive.navigationOptions = { headerShown: false };

export const WalletReceiveWrapper = withScreenComponent(WalletReceive);
