/*
 * Gives components their view of the store through `useSelector`, so an action renders a component
 * again only if its selected value is no longer the same by `===`. Wallets, chains and tokens are
 * read through session selectors, while networks and device data come straight from their slices.
 * The current network is reached in steps: the current wallet's id, its row, the `currentId` in
 * its `networkConfig`, then a search of the network list.
 */
import { useSelector } from 'react-redux';
import { type ChainType, chainTypes } from '@/app/base/chainTypes';
import type { NetworkKind, NetworkRecord, WalletRecord } from '@/app/models/types';
import { selectFeatureToggleConfig, selectIsInReview } from '@/app/store/reviewFlag';
import { newSessionSelector } from '@/app/store/selectors';
import type { RootState } from '@/app/store/state';
import { getDefaultEip155, getNetworkTypeByEnv, getSelectedRpcUrl } from '@/chains/networks/caip2';
import { networkTestnetEnabledState } from '@/chains/networks/selectNetwork';

/** Stands for a network that isn't there. */
const NO_NETWORK = {} as NetworkRecord;

const selectWallets = newSessionSelector((session) => session.Wallet.all().toRefArray());
const selectWallet = newSessionSelector((session, id: string) => session.Wallet.withId(id)?.ref);
const selectChain = newSessionSelector((session, id: string) => session.Chain.withId(id)?.ref);
const selectAssetToken = newSessionSelector((session, id: string) => session.AssetToken.withId(id)?.ref);
const selectAssetTokens = newSessionSelector((session) => session.AssetToken.all().toRefArray());

const selectNativeToken = newSessionSelector((session, walletId?: string, chainId?: string) => {
  // Without a wallet id there are no rows to search, so the answer rests on the last line alone.
  const ofWallet = walletId ? session.AssetToken.where('walletId', walletId).toRefArray() : [];
  // Chain ids are compared as text, as the hook passes a string: 1 in a row matches '1'. Without a
  // network the hook passes 'undefined', which no row with a chain id equals.
  const token = ofWallet.find((row) => row.isMain && String(row.chainId) === chainId);
  if (token) return token;
  // This counts the tokens of all wallets, so a wallet without tokens gets undefined, not null,
  // once another wallet has some.
  return session.AssetToken.all().toRefArray().length === 0 ? null : undefined;
});

const getCurrentWallet = (state: RootState) => {
  const { currentWalletId } = state.wallet;
  return currentWalletId ? selectWallet(state, currentWalletId) : undefined;
};

/**
 * Answers with the one shared `NO_NETWORK` when nothing matches: a fresh `{}` would differ at each
 * call and render the component after every action. Callers must therefore test a field, not the
 * object.
 */
const getNetwork = ({ network }: RootState, id?: string | null) =>
  network.networks.find((candidate) => candidate.id === id) ?? NO_NETWORK;

const getCurrentNetwork = (state: RootState) =>
  getNetwork(state, getCurrentWallet(state)?.networkConfig?.currentId);

/**
 * Unlike `getNetwork`, this gives undefined without a match; `useDefaultNetworkByEnv` needs that
 * for its `??`.
 */
function getDefaultNetwork({ network }: RootState, chainType: ChainType, kind: NetworkKind) {
  // Here the CAIP-2 id alone decides; for other chain types the first record in list order with
  // the right type and kind wins.
  if (chainType === chainTypes.ETHEREUM) {
    const caip2 = getDefaultEip155(kind);
    return network.networks.find((candidate) => candidate.caip2 === caip2);
  }
  return network.networks.find(
    (candidate) => candidate.chainType === chainType && candidate.network === kind,
  );
}

export const useWallets = () => useSelector(selectWallets);
export const useWallet = (id: string) => useSelector((state: RootState) => selectWallet(state, id));
export const useCurrentWallet = () => useSelector(getCurrentWallet);

export const useNetwork = (id?: string | null) => useSelector((state: RootState) => getNetwork(state, id));
export const useCurrentNetwork = () => useSelector(getCurrentNetwork);
/**
 * The helper may be handed `NO_NETWORK`, so it has to cope with an object without fields.
 */
export const useCurrentRpcUrl = () =>
  useSelector((state: RootState) => getSelectedRpcUrl(getCurrentNetwork(state)));
/**
 * A change to any field of the slice renders the component again; `useNetworks` follows the list
 * alone.
 */
export const useNetworkReducer = () => useSelector(({ network }: RootState) => network);
export const useNetworks = () => useSelector(({ network }: RootState) => network.networks);
export const useDefaultNetworkByChain = (chainType: ChainType, kind: NetworkKind) =>
  useSelector((state: RootState) => getDefaultNetwork(state, chainType, kind));
/**
 * If the chain has no record of the kind that `env` maps to, its mainnet record is taken; without
 * that one too the result is undefined.
 */
export const useDefaultNetworkByEnv = (chainType: ChainType, env?: string) =>
  useSelector(
    (state: RootState) =>
      getDefaultNetwork(state, chainType, getNetworkTypeByEnv(env)) ??
      getDefaultNetwork(state, chainType, 'mainnet'),
  );
export const useMigratedData = () => useSelector(({ network }: RootState) => network.migrated);
export const useIsNewMigrate = () => useSelector(({ network }: RootState) => network.settings.isNewMigrate);
export const useTestnetEnabled = (chainType: ChainType) =>
  useSelector((state: RootState) => networkTestnetEnabledState.get(state)[chainType]);

export const useChain = (id: string) => useSelector((state: RootState) => selectChain(state, id));
export const useDeviceReducer = () => useSelector(({ device }: RootState) => device);
export const useUsedVersions = () => useSelector(({ device }: RootState) => device.usedVersions);

export const useAssetToken = (id: string) => useSelector((state: RootState) => selectAssetToken(state, id));
export const useAssetTokens = () => useSelector(selectAssetTokens);
/** The wallet's native token on the network: null while there are no tokens at all, nothing without a match. */
export const useNativeToken = (wallet?: Pick<WalletRecord, 'id'>, network?: Pick<NetworkRecord, 'chainId'>) =>
  useSelector((state: RootState) => selectNativeToken(state, wallet?.id, String(network?.chainId)));

export const useFeatureToggleReducer = () => useSelector(selectFeatureToggleConfig);
export const useIsInReview = () => useSelector(selectIsInReview);
