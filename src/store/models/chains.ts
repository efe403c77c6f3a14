import type { ChainRecord } from '@/store/models/types';

/** One `Chain` row per chain type; `block` fills with the latest heights by CAIP-2 id. */
export const chains: ChainRecord[] = [
  { id: 'ETHEREUM', name: 'ETH', block: {} },
  { id: 'BITCOIN', name: 'BTC', block: {} },
  { id: 'LITECOIN', name: 'LTC', block: {} },
  { id: 'EOS', name: 'EOS', block: {} },
  { id: 'COSMOS', name: 'COSMOS', block: {} },
  { id: 'TRON', name: 'TRON', block: {} },
  { id: 'BITCOINCASH', name: 'BCH', block: {} },
  { id: 'NERVOS', name: 'NERVOS', block: {} },
  { id: 'KUSAMA', name: 'KSM', block: {} },
  { id: 'POLKADOT', name: 'DOT', block: {} },
  { id: 'FILECOIN', name: 'FIL', block: {} },
  { id: 'TEZOS', name: 'XTZ', block: {} },
];
