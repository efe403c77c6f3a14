import { useEffect } from 'react';
import { isOfflineSignSupported } from '@/base/chainTypes';
import { selectIsOffline } from '@/store/localData/globalSelectors';
import type { AssetTokenRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { selectMainAssetTokenByWallet } from '@/store/tokens/tokenSelectors';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { type ScreenNavigation, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { handleOfflineSend, handleTransferSend } from '@/wallet/transfer/transfer';

interface Props {
  assetToken?: Pick<AssetTokenRecord, 'address'>;
  pageFrom?: string;
  navigation?: ScreenNavigation;
}

function startTransfer({ assetToken, pageFrom }: Props): void {
  const wallet = selectCurrentWallet();
  const { id, chainType, address } = wallet;
  const token = assetToken ?? selectMainAssetTokenByWallet(id);
  if (selectIsOffline() && isOfflineSignSupported(chainType)) handleOfflineSend();
  handleTransferSend(
    {
      chainId: selectNetworkByWallet(wallet).chainId,
      chainType,
      contractAddress: token?.address ?? '',
      from: address,
      pageFrom: pageFrom ?? 'functionbar',
    },
    'replace',
  );
}

/** Stands for the transfer form of the current wallet where a link or an entry knows no wallet. */
function Transfer(props: Props) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: it hands over once
  useEffect(() => {
    startTransfer(props);
    // No form has taken its place: the user was told why.
    if (props.navigation?.isFocused()) props.navigation.goBack();
  }, []);
  return null;
}

Transfer.navigationOptions = { headerShown: false };

export const TransferWrapper = withScreenComponent(Transfer);
