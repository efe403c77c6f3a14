import { weakMapMemoize } from 'reselect';
import { type ChainType, chainTypes, isEthereum2 } from '@/base/chainTypes';
import { makeLocalData, makeSyncRedux } from '@/store/localData/localData';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { newSelector } from '@/store/selectors';
import type { RootState } from '@/store/state';
import { isHealthyNetwork } from './diagnosis';
import { selectDefaultNetworkByEnv, selectNetworkById } from './networkSelectors';
import { Network } from './types';

type WalletLike = Partial<Pick<WalletRecord, 'chainType' | 'networkConfig'>> | null | undefined;

/** Whether the networks of a chain type include its testnets. */
export const networkTestnetEnabledDb = makeLocalData<Partial<Record<ChainType, boolean>>>({
  key: 'networkTestnetEnabled',
  default: {},
});
export const networkTestnetEnabledState = makeSyncRedux(networkTestnetEnabledDb);

export function updateTestnetEnabled({
  chainType,
  testnetEnabled,
}: {
  chainType: ChainType;
  testnetEnabled: boolean;
}): void {
  networkTestnetEnabledState.set((enabled) => ({ ...enabled, [chainType]: testnetEnabled }));
}

export const selectTestnetEnabled = newSelector(
  (state: RootState, chainType: ChainType) => networkTestnetEnabledState.get(state)[chainType],
  (isEnabled) => isEnabled,
);

/** Staking wallets live on the networks of Ethereum. */
const getNetworkChainType = (chainType: ChainType | undefined) =>
  isEthereum2(chainType) ? chainTypes.ETHEREUM : chainType;

/** Screens ask at every turn: a record is judged, and reported when it can't be used, only once. */
const isUsable = weakMapMemoize((network: NetworkRecord) => isHealthyNetwork(network));

/** The network itself while it can be used, else the default network of the chain. */
export function withFallbackByWallet(
  network: NetworkRecord | undefined,
  wallet: WalletLike,
  { chainType = wallet?.chainType }: { chainType?: ChainType } = {},
): NetworkRecord {
  const isPresent = network && Object.keys(network).length > 0;
  if (isPresent && isUsable(network)) return network;
  return selectDefaultNetworkByEnv(getNetworkChainType(chainType)) ?? ({} as NetworkRecord);
}

/** The network that a wallet uses; an empty record when there is none for its chain. */
export const selectNetworkByWallet = (wallet: WalletLike): NetworkRecord =>
  withFallbackByWallet(selectNetworkById(wallet?.networkConfig?.currentId), wallet);

/** The network that a wallet moves to when its own is going away. */
export function withFallbackFromNetworksByWallet(
  wallet: Pick<WalletRecord, 'chainType'>,
  networks: NetworkRecord[],
): NetworkRecord {
  const chainType = getNetworkChainType(wallet.chainType);
  const ofChain = networks.filter((network) => network.chainType === chainType);
  const network = ofChain.find(({ network: kind }) => kind === Network.mainnet) ?? ofChain[0];
  if (!network) throw new Error(`Cannot find the network with chainType: ${wallet.chainType}`);
  return network;
}
