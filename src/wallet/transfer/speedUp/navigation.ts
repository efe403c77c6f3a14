import { isEthereumTransactionNeedUpgrade } from '@/base/caip2';
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { type ChainType, chainTypes } from '@/base/chainTypes';
import { ADDRESS_ETH } from '@/base/constants';
import { track } from '@/services/analytics/analytics';
import { genAssetTokenId } from '@/store/models/ids';
import type { NetworkRecord } from '@/store/models/types';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import type { Tx } from '@/store/transactions/txRecord';
import { NavigationService } from '@/ui/navigation/NavigationService';

export type SpeedAction = 'SPEED_UP_TX' | 'CANCEL_TX';

/** Where a cancelled payment is seen. */
export function openCoinHistory({ chainType, chainId, address = '' }: Tx, { caip2 }: NetworkRecord): void {
  const { symbol } = DEFAULT_TOKEN_LIST.ETHEREUM;
  track('token_detail', { chainType: chainTypes.ETHEREUM, symbol, from: 'SignFlow-cancel', caip2 });
  const assetTokenId = genAssetTokenId({
    chainType: chainType as ChainType,
    chainId,
    walletAddress: address,
    tokenAddress: ADDRESS_ETH,
  });
  const assetToken = selectAssetTokenById(assetTokenId);
  NavigationService.navigate(
    isEthereumTransactionNeedUpgrade(caip2)
      ? { screen: 'AccountHistory', passProps: { assetToken } }
      : { screen: 'AssetTxsScreen', passProps: { assetTokenId, title: assetToken?.symbol ?? symbol } },
  );
}

const trackSpeedUp = ({ chainType, symbol }: Tx) =>
  track('transfer_record_list$accelerate', { chainType, symbol });

/** Opens the transaction's details, which begin the action at once. */
export function goToSpeedPreview(tx: Tx, action: SpeedAction): void {
  NavigationService.navigate({ screen: 'TxDetailScreen', passProps: { tx, autoRunAction: action } });
  trackSpeedUp(tx);
}

/** The same for the transactions of the account history. */
export function goToSpeedPreviewForEthereum(tx: Tx, action: SpeedAction): void {
  const { caip2 = '', txHash, walletAddress, address = '' } = tx;
  const txParams = { caip2, txHash, account: walletAddress ?? address };
  NavigationService.navigate({
    screen: 'TransactionDetail',
    passProps: { tx, autoRunAction: action, txParams },
  });
  trackSpeedUp(tx);
}
