import { get } from '@/services/http/client';
import { getWalletHost } from '@/services/http/hosts';
import type { NetworkRecord } from '@/store/models/types';
import type { BuiltInNetwork } from '@/store/networks/builtIn';

/** A network as the wallet server lists it. */
export type RemoteNetwork = BuiltInNetwork & Partial<Pick<NetworkRecord, 'order' | 'customRpcUrlObjs'>>;

export async function getNetworkConfig(): Promise<RemoteNetwork[]> {
  const { data } = await get<{ data?: RemoteNetwork[] }>(`${getWalletHost()}/config/networks`, {});
  return data ?? [];
}
