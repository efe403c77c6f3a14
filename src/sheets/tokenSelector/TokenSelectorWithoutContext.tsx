import type { AssetTokenRecord } from '@/app/models/types';
import { NavigationService } from '@/app/navigation/NavigationService';
import { selectCurrencyWithUnit } from '@/app/store/deviceSelectors';
import { selectNetworkByWallet } from '@/chains/networks/selectNetwork';
import { withModal } from '@/libs/eui/modal/withModal';
import { color } from '@/libs/eui/style';
import { selectCurrentWallet } from '@/wallet/records/walletSelectors';
import { selectSortedAssetTokensByWallet } from '@/wallet/tokens/tokenSelectors';
import { TokenSelector } from './TokenSelectorModal';

const startTransfer = (assetToken: AssetTokenRecord) =>
  NavigationService.navigateWithoutThrottle({ screen: 'TransferWrapper', passProps: { assetToken } });

function Content() {
  const wallet = selectCurrentWallet();
  const network = selectNetworkByWallet(wallet);
  return (
    <TokenSelector
      tokens={selectSortedAssetTokensByWallet(wallet.id, network)}
      currencySymbol={selectCurrencyWithUnit().symbol}
      subTitle={network.chainName}
      subTitleColor={color.t12}
      onSelected={startTransfer}
    />
  );
}

/** Lets the user pick the token of the current wallet to send. */
export const TokenSelectorWithoutContext = withModal(Content, { disableGestureOffsetInFullScreen: true });
