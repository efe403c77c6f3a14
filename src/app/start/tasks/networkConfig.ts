import { mergeDuplicateNetworks } from '@/app/start/duplicateNetworks';
import { captureException } from '@/base/errorReporter';
import { mergeRemoteNetwork } from '@/chains/networks/remoteMerge';
import { getNetworkConfig } from '@/services/api/networks';
import { filterGlobalNetworks } from '@/store/networks/hosts';

/** Takes over the server's list of networks. Tells whether there was one: without a login the server gives none. */
export async function updateNetworkConfig(): Promise<boolean> {
  // Without an answer the stored list stays as it is.
  const remote = await getNetworkConfig().catch(() => undefined);
  if (!remote) return false;
  try {
    const networks = await filterGlobalNetworks(remote);
    mergeDuplicateNetworks();
    mergeRemoteNetwork(networks);
  } catch (error) {
    captureException(error, { tags: { category: 'networks' } });
  }
  return true;
}
