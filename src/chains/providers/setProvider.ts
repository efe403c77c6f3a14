import { findByChain, isEthereum, type WalletChainType } from '@/base/chainTypes';
import { eosApi, providerRegistry } from '@/chains/providers/providers';
import { ethRpcClient } from '@/services/http/ethRpcClient';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';

export const initEth = (url: string): void => ethRpcClient.setProvider(url);

type PointClient = (url: string, network: NetworkRecord) => void;

const clients: Record<WalletChainType, PointClient> = {
  ETHEREUM: initEth,
  EOS: (url) => eosApi.setProvider(url),
  BITCOIN: (url, { omni }) => providerRegistry.btc.setProvider(url, omni?.rpcUrls[0]),
  LITECOIN: (url) => providerRegistry.ltc.setProvider(url),
  BITCOINCASH: (url) => providerRegistry.bch.setProvider(url),
  TRON: (url) => providerRegistry.trx.setProvider(url),
  COSMOS: (url) => providerRegistry.cosmos.setProvider(url),
  FILECOIN: (url) => providerRegistry.fil.setProvider(url),
  KUSAMA: (url) => providerRegistry.ksm.setProvider(url),
  POLKADOT: (url) => providerRegistry.dot.setProvider(url),
  NERVOS: (url) => providerRegistry.ckb.setProvider(url),
  TEZOS: (url) => providerRegistry.xtz.setProvider(url),
};

/** Points the client of the network's chain at the network's selected RPC URL. */
export function setProvider(network: NetworkRecord | undefined): void {
  const url = getSelectedRpcUrl(network);
  if (network && url) findByChain(clients, network.chainType)?.(url, network);
}

/**
 * The clients follow the current wallet's network, so a wallet of another chain type needs this before it pays
 * or signs. Ethereum's flows have clients of their own.
 */
export function setProviderForWallet(wallet: Pick<WalletRecord, 'chainType'> & Partial<WalletRecord>): void {
  const { chainType } = wallet;
  if (isEthereum(chainType) || chainType === selectCurrentWallet().chainType) return;
  setProvider(selectNetworkByWallet(wallet));
}
