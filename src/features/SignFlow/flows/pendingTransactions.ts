import { genEthereumCaip2FromChainId, isEthereumTransactionNeedUpgrade } from '@/base/caip2';
import { type ChainType, isEthereum, isFilecoin } from '@/base/chainTypes';
import { ADDRESS_ETH } from '@/base/constants';
import { is } from '@/base/is';
import { analytics } from '@/services/analytics/analytics';
import { genAssetTokenId } from '@/store/models/ids';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { getTimestamp } from '@/store/serverTime';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { getPendingTxWithSameNonce } from '@/store/transactions/nonce';
import { getTimeLimit, TxStatus } from '@/store/transactions/statuses';
import type { Tx } from '@/store/transactions/txRecord';
import { selectTxsByWalletId } from '@/store/transactions/txSelectors';
import { isSameChainId } from '@/store/wallets/walletNetwork';
import { NavigationService } from '@/ui/navigation/NavigationService';
import type { NavTarget } from '@/ui/navigation/navTarget';
import type { CompletedFields } from '@/wallet/signer/signParameters';
import { signFlowService } from '@/wallet/signRequest/signFlowService';

/** The wallet's waiting sends that a Cosmos transaction with this sequence would compete with, last one first. */
export const getCosmosPendingTxs = (
  walletId: string,
  sequence: unknown,
  chainId: NetworkRecord['chainId'],
): Tx[] => {
  const getSequence = ({ rawSignParams }: Tx) => Number(rawSignParams?.sequence);
  // What no block has taken by then is lost, and its place is free.
  const earliest = getTimestamp() - getTimeLimit('COSMOS') / 1000;
  return selectTxsByWalletId(walletId)
    .filter(
      (tx) =>
        tx.direction === 'SEND' &&
        tx.status === TxStatus.PENDING &&
        tx.blockNumber === -1 &&
        Number(tx.timestamp) > earliest &&
        isSameChainId(tx.chainId, chainId) &&
        getSequence(tx) >= Number(sequence),
    )
    .sort((one, other) => getSequence(other) - getSequence(one));
};

/** The transaction that already holds the place of a new one with these fields. */
export function findBlockingTx(
  { id, chainType, address }: Pick<WalletRecord, 'id' | 'chainType' | 'address'>,
  { chainId }: NetworkRecord,
  { nonce, sequence }: CompletedFields,
): Tx | undefined {
  if (chainType === 'COSMOS') return getCosmosPendingTxs(id, sequence, chainId)[0];
  const hasNonce = (isEthereum(chainType) || isFilecoin(chainType)) && !is.nil(nonce) && nonce !== '';
  if (!hasNonce) return undefined;
  return getPendingTxWithSameNonce({ chainId, chainType, walletAddress: address, nonce });
}

function getPage(tx: Tx, { caip2 }: NetworkRecord, from: string): NavTarget {
  const { chainType, chainId = '', address, walletAddress, symbol, txHash } = tx;
  const account = address ?? walletAddress ?? '';
  const assetTokenId = genAssetTokenId({
    chainId,
    chainType: chainType as ChainType,
    walletAddress: account,
    tokenAddress: tx.contractAddress || tx.tokenAddress || ADDRESS_ETH,
  });
  const assetToken = selectAssetTokenById(assetTokenId);
  const isServed =
    isEthereum(chainType) && isEthereumTransactionNeedUpgrade(genEthereumCaip2FromChainId(chainId));
  if (!assetToken) {
    const passProps = { tx, txParams: { caip2, account, txHash } };
    return isServed ? { screen: 'TransactionDetail', passProps } : { screen: 'TxDetailScreen', passProps };
  }
  const asset = { chainType: assetToken.chainType, symbol: assetToken.symbol };
  analytics.track('token_detail', { ...asset, from, caip2 });
  return isServed
    ? { screen: 'AccountHistory', passProps: { assetToken } }
    : { screen: 'AssetTxsScreen', passProps: { assetTokenId, title: symbol } };
}

/**
 * Leaves the sheet for the page where the waiting transaction can be sped up. `from` tells analytics which sheet
 * that was.
 */
export async function goToSpeedTx(tx: Tx, network: NetworkRecord, from = 'SignFlow-speed'): Promise<void> {
  const { chainType, symbol } = tx;
  const page = getPage(tx, network, from);
  analytics.track('transfer_send$accelerate', { chainType, symbol });
  await signFlowService.hide();
  NavigationService.popToTop();
  NavigationService.navigate(page);
}
