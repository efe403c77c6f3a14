import { createEthereumClient, type EthereumOperations } from '@/chains/ethereum/client';
import { getSelectedRpcUrl, type WithRpcUrls } from '@/store/networks/rpcUrls';

/** The operations on the network's selected node, whichever network the user switches to meanwhile. */
export const createNetworkNode = (network: WithRpcUrls | null | undefined): EthereumOperations =>
  createEthereumClient(getSelectedRpcUrl(network) ?? '');
