import { genEthereumCaip2FromChainId, parseChainIdToNum } from '@/base/caip2';
import { createEthereumClient, type EthereumOperations } from '@/chains/ethereum/client';
import type { TxRecord } from '@/store/models/types';
import { selectNetworksByCaip2 } from '@/store/networks/networkSelectors';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';

/** The node of the network that a transaction belongs to, whichever network the user has switched to. */
export function getNodeOf({ caip2, chainId }: Pick<TxRecord, 'caip2' | 'chainId'>): EthereumOperations {
  const id = caip2 ?? genEthereumCaip2FromChainId(parseChainIdToNum(chainId));
  const url = getSelectedRpcUrl(selectNetworksByCaip2(id));
  if (!url) throw new Error('network_not_match');
  return createEthereumClient(url);
}

/** Whether the node has the transaction, in a block or not; nothing when it can't be asked. */
export async function isHeldBy(
  node: Pick<EthereumOperations, 'getTransaction'>,
  hash: string,
): Promise<boolean | undefined> {
  try {
    return Boolean((await node.getTransaction(hash))?.hash);
  } catch {
    return undefined;
  }
}
