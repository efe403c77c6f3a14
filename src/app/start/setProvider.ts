/*
 * Points the RPC client of a chain at the URL selected for a network. setProvider picks the client
 * by the network's chain type from a table, and initEth can also be called directly with a URL.
 */
import type { ChainType } from '@/app/base/chainTypes';
import type { NetworkRecord } from '@/app/models/types';
import { getSelectedRpcUrl } from '@/chains/networks/caip2';
import { eosApi, providerRegistry } from '@/chains/providers/providers';
import { ethRpcClient } from '@/services/http/ethRpcClient';

export const initEth = (url: string): void => ethRpcClient.setProvider(url);

type PointClient = (url: string, network: NetworkRecord) => void;

/**
 * The table is partial: for a chain type without an entry, setProvider does nothing.
 */
const clients: Partial<Record<ChainType, PointClient>> = {
  ETHEREUM: initEth,
  EOS: (url) => eosApi.setProvider(url),
  // The second argument is the first omni URL, or undefined for a network without omni.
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
  // Without a network or a selected URL the client keeps the provider it had.
  const url = getSelectedRpcUrl(network);
  if (network && url) clients[network.chainType]?.(url, network);
}
