import type { WalletChainType } from '@/base/chainTypes';
import type { ChainRecord } from '@/store/models/types';

const names: Record<WalletChainType, string> = {
  ETHEREUM: 'ETH',
  BITCOIN: 'BTC',
  LITECOIN: 'LTC',
  EOS: 'EOS',
  COSMOS: 'COSMOS',
  TRON: 'TRON',
  BITCOINCASH: 'BCH',
  NERVOS: 'NERVOS',
  KUSAMA: 'KSM',
  POLKADOT: 'DOT',
  FILECOIN: 'FIL',
  TEZOS: 'XTZ',
};

/** One `Chain` row per chain type; `block` fills with the latest heights by CAIP-2 id. */
export const chains: ChainRecord[] = Object.entries(names).map(([id, name]) => ({ id, name, block: {} }));
