import { type ChainId, isEqualChainId, isSafeChainId, parseChainIdToNum } from '@/base/caip2';
import { type ChainRequest, requireEthereum, switchAfterApproval } from '@/chains/networks/dappNetworks';
import { askAboutNetwork, type ChainAnswer } from '@/chains/networks/nodePreview';
import type { NetworkRecord } from '@/store/models/types';
import { getRpcUrls } from '@/store/networks/rpcUrls';

interface SwitchChainParameter {
  chainId: ChainId;
  /** Given by the app itself when it names the network; a page's request has none. */
  rpcUrl?: string;
}

const makeError = (message: string, code: number) => Object.assign(new Error(message), { code });

function findNetwork(networks: NetworkRecord[], chainId: ChainId): NetworkRecord {
  const network = networks.find((candidate) => isEqualChainId(candidate.chainId, chainId));
  if (network) return network;
  throw makeError(
    `Unrecognized chain ID "${chainId}". Try adding the chain using wallet_addEthereumChain first.`,
    4902,
  );
}

/** Carries out "wallet_switchEthereumChain". */
export async function switchEthereumChainHandler({
  chain,
  dappInfo,
  networks,
  currentNetwork,
  onShown,
}: ChainRequest): Promise<ChainAnswer> {
  if (typeof chain !== 'object' || chain === null) {
    throw new Error(`Expected object parameter. Received:\n${JSON.stringify(chain)}`);
  }
  requireEthereum(currentNetwork);

  const { chainId, rpcUrl } = chain as SwitchChainParameter;
  if (!isSafeChainId(parseChainIdToNum(chainId))) {
    throw new Error(`Invalid chain ID: numerical value greater than max safe value. Received:\n${chainId}`);
  }
  if (isEqualChainId(chainId, currentNetwork.chainId)) return { result: null };

  const network = findNetwork(networks, chainId);
  const { chainName, nativeCurrency, blockExplorers } = network;
  const rpcUrls = rpcUrl ? [rpcUrl] : getRpcUrls(network.rpcUrlObjs);
  const preview = { chainId, chainName, nativeCurrency, blockExplorers, rpcUrls };
  return askAboutNetwork({ chain: preview, dappInfo, mode: 'switch', onShown }, () =>
    switchAfterApproval(network),
  );
}
