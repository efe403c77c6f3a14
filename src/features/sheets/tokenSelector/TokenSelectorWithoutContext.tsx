/*
 * Fills the token selector from the store for callers that have no wallet at hand: the current
 * wallet leads to its network, and both lead to the sorted tokens. The selectors are plain calls,
 * not hooks, so the values are those of the moment of rendering.
 */
import { selectCurrencyWithUnit } from '@/store/deviceSelectors';
import type { AssetTokenRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { selectSortedAssetTokensByWallet } from '@/store/tokens/tokenSelectors';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { withModal } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color } from '@/ui/style';
import { TokenSelector } from './TokenSelectorModal';

/**
 * Runs just after `TokenSelector` has popped the sheet; `TransferWrapper` then finds the wallet
 * itself.
 */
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
      subTitleColor={color.t13}
      onSelected={startTransfer}
    />
  );
}

/** Lets the user pick the token of the current wallet to send. */
export const TokenSelectorWithoutContext = withModal(Content, { disableGestureOffsetInFullScreen: true });
