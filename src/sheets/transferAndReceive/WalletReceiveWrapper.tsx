/*
 * Paints a blank view in the colour of the current wallet's network and, once mounted, hands over
 * to the 'WalletReceive' screen. Wallet and colour are read during render; the main token is read
 * in the effect, from the id of that same wallet. The empty dependency list keeps a later render
 * from navigating again.
 */
import { useEffect } from 'react';
import { View } from 'react-native';
import { isBitcoin } from '@/app/base/chainTypes';
import { NavigationService } from '@/app/navigation/NavigationService';
import { withScreenComponent } from '@/app/navigation/withScreenComponent';
import { selectNetworkByWallet } from '@/chains/networks/selectNetwork';
import { selectThemeByNetwork } from '@/components/Assets/home/header/networkLooks';
import { selectCurrentWallet } from '@/wallet/records/walletSelectors';
import { selectMainAssetTokenByWallet } from '@/wallet/tokens/tokenSelectors';

/** Stands for the receive page of the current wallet where a link or an entry knows no wallet. */
function WalletReceive() {
  const wallet = selectCurrentWallet();
  const theme = selectThemeByNetwork(selectNetworkByWallet(wallet));

  // biome-ignore lint/correctness/useExhaustiveDependencies: it hands over once
  useEffect(() => {
    // `receivedToken` is filled for a Bitcoin wallet alone; on other chains it stays undefined
    // while `selectedAssetToken` still carries the token.
    const token = selectMainAssetTokenByWallet(wallet.id);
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
