import { parseCaip2FromVelmora } from '@/base/caip2';
import type { ChainType } from '@/base/chainTypes';
import { randomId as genNetworkId } from '@/base/randomId';
import type { NetworkRecord } from '@/store/models/types';
import { constructBlockExplorer } from './explorers';
import { convertRpcUrl2Obj, getSelectedRpcUrl } from './rpcUrls';
import { Network, NetworkCategory, NodeCategory } from './types';

/** A custom node of the app's previous version. */
export interface LegacyNode {
  chainId: number | string;
  chainType: ChainType;
  /** Its name. */
  network: string;
  primaryProvider: string;
  blockExplorer: string;
  symbol: string;
  category: NodeCategory;
}

/** A network that still keeps its RPC URLs as texts and selects one by its index. */
export type LegacyNetwork = Omit<NetworkRecord, 'selectedRpc' | 'rpcUrlObjs' | 'customRpcUrlObjs'> &
  Partial<Pick<NetworkRecord, 'rpcUrlObjs' | 'customRpcUrlObjs'>> & { selectedRpc?: number | string };

export const isNewFormatNetwork = (network: LegacyNetwork | NetworkRecord): network is NetworkRecord =>
  Array.isArray(network.rpcUrlObjs) && !network.rpcUrls?.length;

export function migrateNetworkRPC(network: LegacyNetwork | NetworkRecord): NetworkRecord {
  const { rpcUrls = [], rpcUrlObjs = [], customRpcUrlObjs = [], selectedRpc, isSystem } = network;
  const moved = rpcUrls.map(convertRpcUrl2Obj);
  const current = {
    ...network,
    rpcUrls: [],
    rpcUrlObjs: isSystem ? [...rpcUrlObjs, ...moved] : rpcUrlObjs,
    customRpcUrlObjs: isSystem ? customRpcUrlObjs : [...customRpcUrlObjs, ...moved],
    selectedRpc: (typeof selectedRpc === 'number' ? rpcUrls[selectedRpc] : selectedRpc) ?? '',
  };
  return { ...current, selectedRpc: getSelectedRpcUrl(current) ?? '' };
}

export const parseNetworkFromNode = (node: LegacyNode): NetworkRecord =>
  migrateNetworkRPC({
    id: genNetworkId(),
    isSystem: false,
    isVisible: true,
    selectedRpc: 0,
    chainId: node.chainId,
    chainName: node.network,
    network: node.category === NodeCategory.TESTNET ? Network.testnet : Network.mainnet,
    rpcUrls: [node.primaryProvider],
    blockExplorers: [constructBlockExplorer(node.blockExplorer)],
    nativeCurrency: { symbol: node.symbol, decimals: 18 },
    iconUrls: [],
    caip2: parseCaip2FromVelmora(node) ?? '',
    category: NetworkCategory.EVM,
    chainType: node.chainType,
    order: null,
  });
