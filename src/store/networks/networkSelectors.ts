import type { NetworkKind } from '@/base/caip2';
import { getDefaultEip155, getNetworkTypeByEnv } from '@/base/caip2';
import { type ChainType, isEthereum } from '@/base/chainTypes';
import { setting } from '@/platform/settings';
import { selectEnv } from '@/store/localData/globalSelectors';
import type { NetworkRecord } from '@/store/models/types';
import { newSelector } from '@/store/selectors';
import type { RootState } from '@/store/state';
import { getSelectedRpcUrl } from './rpcUrls';
import { Network } from './types';

/** Stands for a network that isn't there. */
const NO_NETWORK = {} as NetworkRecord;

const getNetworks = ({ network }: RootState) => network.networks;

const findDefaultNetwork = (
  networks: NetworkRecord[],
  chainType: ChainType | undefined,
  kind: NetworkKind,
) =>
  isEthereum(chainType)
    ? networks.find(({ caip2 }) => caip2 === getDefaultEip155(kind))
    : networks.find((network) => network.chainType === chainType && network.network === kind);

export const selectAllNetworks = newSelector(getNetworks, (networks) => networks);

export const selectNetworksByChain = newSelector(
  getNetworks,
  (_state: RootState, chainType: ChainType) => chainType,
  (networks, chainType) => networks.filter((network) => network.chainType === chainType),
);

export const selectDefaultNetworkByChain = newSelector(
  getNetworks,
  (_state: RootState, chainType: ChainType) => chainType,
  (_state: RootState, _chainType: ChainType, kind: NetworkKind) => kind,
  findDefaultNetwork,
);

/** The kind of network that EVM wallets begin on, which a build may name. */
export const getEthereumKind = (env: string): NetworkKind =>
  setting('ETHEREUM_NETWORK_KIND', getNetworkTypeByEnv(env)) as NetworkKind;

const getDefaultKind = (chainType: ChainType | undefined, env: string): NetworkKind =>
  isEthereum(chainType) ? getEthereumKind(env) : getNetworkTypeByEnv(env);

/** The default network of a chain in the selected environment, or in the given one. */
export const selectDefaultNetworkByEnv = newSelector(
  getNetworks,
  (_state: RootState, chainType?: ChainType) => chainType,
  (state: RootState, _chainType?: ChainType, env?: string) => env ?? selectEnv(state),
  (networks, chainType, env) =>
    findDefaultNetwork(networks, chainType, getDefaultKind(chainType, env)) ??
    findDefaultNetwork(networks, chainType, Network.mainnet),
);

/** An empty record when no network has the id. */
export const selectNetworkById = newSelector(
  getNetworks,
  (_state: RootState, id?: string | null) => id,
  (networks, id) => networks.find((network) => network.id === id) ?? NO_NETWORK,
);

export const selectNetworksByCaip2 = newSelector(
  getNetworks,
  (_state: RootState, caip2?: string | null) => caip2,
  (networks, caip2) => networks.find((network) => network.caip2 === caip2),
);

export const selectNetworkProviderById = newSelector(selectNetworkById, getSelectedRpcUrl);

export const selectMigratedData = newSelector(
  ({ network }: RootState) => network.migrated,
  (migrated) => migrated,
);
