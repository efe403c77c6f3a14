import { genEthereumCaip2FromChainId, parseChainIdToNum } from '@/base/caip2';
import { isEthereum } from '@/base/chainTypes';
import { is } from '@/base/is';
import { setProviderForWallet } from '@/chains/providers/setProvider';
import { t } from '@/i18n/translate';
import { genWalletId } from '@/store/models/ids';
import type { NetworkRecord } from '@/store/models/types';
import { selectNetworksByCaip2 } from '@/store/networks/networkSelectors';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { isSameChain } from '@/store/wallets/walletNetwork';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import type { SignParams } from './signParams';
import { isTransactionMode, type PreviewParams, type SignMode, signModes } from './signRequest';

/** The stored Ethereum network of a chain id in any form. */
export const findEthereumNetwork = (chainId: SignParams['chainId']): NetworkRecord | undefined =>
  selectNetworksByCaip2(genEthereumCaip2FromChainId(parseChainIdToNum(chainId)));

/**
 * Ties a transaction to one network, whatever the user switches to meanwhile. An Ethereum request names any
 * stored network, or gets its sender's; on the other chains the sender must be on the network that it names.
 */
export function checkRequestNetwork(
  signMode: SignMode,
  signParams: SignParams,
  { from = '' }: PreviewParams,
): void {
  if (!isTransactionMode(signMode)) return;
  const { chainType, chainId } = signParams;
  const wallet = selectWalletById(genWalletId(chainType, from));
  const isNamed = !is.nil(chainId) && chainId !== '';

  if (isEthereum(chainType)) {
    const network = isNamed ? findEthereumNetwork(chainId) : wallet && selectNetworkByWallet(wallet);
    if (network) signParams.chainId = network.chainId;
    // A cold device signs for networks that only the watching device has stored.
    else if (isNamed && signMode === signModes.onlineTransaction) throw new Error(t('invalid_chainId'));
    return;
  }
  if (wallet) setProviderForWallet(wallet);
  if (!isNamed || !wallet) return;
  const own = selectNetworkByWallet(wallet).chainId;
  if (!isSameChain(chainId, own)) throw new Error(t('network_not_match'));
}
