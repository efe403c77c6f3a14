/*
 * Offers the store to screens as hooks, each a `useSelector` over one value. Rows come from
 * selectors that run in an ORM session, while other values are read straight from their slice.
 * Because `useSelector` compares results by identity, a screen renders again only when its
 * selected value is a different one. The current network is found through the current wallet, so
 * it follows a change of either.
 */
import { useSelector } from 'react-redux';
import type { NetworkKind } from '@/base/caip2';
import { getNetworkTypeByEnv } from '@/base/caip2';
import type { ChainType } from '@/base/chainTypes';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { selectDefaultNetworkByChain, selectNetworkById } from '@/store/networks/networkSelectors';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import { networkTestnetEnabledState } from '@/store/networks/selectNetwork';
import { selectFeatureToggleConfig, selectIsInReview } from '@/store/reviewFlag';
import { newSessionSelector } from '@/store/selectors';
import type { RootState } from '@/store/state';
import { selectAllAssetTokens } from '@/store/tokens/tokenSelectors';
import { selectAllWallets, selectWalletById } from '@/store/wallets/walletSelectors';

/**
 * Hands out the stored row through `ref` rather than the session's model object, which belongs to
 * that session.
 */
const selectChain = newSessionSelector((session, id: string) => session.Chain.withId(id)?.ref);
const selectAssetToken = newSessionSelector((session, id: string) => session.AssetToken.withId(id)?.ref);

/**
 * Takes plain strings instead of the wallet and network objects, so callers may pass new objects
 * at each render. Chain ids are compared as text because records hold both numbers and strings: 5
 * matches '5'.
 */
const selectNativeToken = newSessionSelector((session, walletId?: string, chainId?: string) => {
  const ofWallet = walletId ? session.AssetToken.where('walletId', walletId).toRefArray() : [];
  const token = ofWallet.find((row) => row.isMain && String(row.chainId) === chainId);
  if (token) return token;
  // Looks at the tokens of all wallets: null means that the table is empty, undefined that there
  // are tokens but none fits. Callers can tell the two apart only if both values stay distinct.
  return session.AssetToken.all().toRefArray().length === 0 ? null : undefined;
});

/**
 * Turns a null result into undefined, so that callers have one value for a missing wallet.
 */
const getWallet = (state: RootState, id: string | null) => selectWalletById(state, id) ?? undefined;
const getCurrentWallet = (state: RootState) => getWallet(state, state.wallet.currentWalletId);
/**
 * A missing wallet or network setting passes undefined on as the id; the selector handles that
 * case.
 */
const getCurrentNetwork = (state: RootState) =>
  selectNetworkById(state, getCurrentWallet(state)?.networkConfig?.currentId);

export const useWallets = () => useSelector(selectAllWallets);
/**
 * The function is new at each render, so a changed `id` takes effect at once without waiting for a
 * store change.
 */
export const useWallet = (id: string) => useSelector((state: RootState) => getWallet(state, id));
export const useCurrentWallet = () => useSelector(getCurrentWallet);

export const useNetwork = (id?: string | null) =>
  useSelector((state: RootState) => selectNetworkById(state, id));
export const useCurrentNetwork = () => useSelector(getCurrentNetwork);
export const useCurrentRpcUrl = () =>
  useSelector((state: RootState) => getSelectedRpcUrl(getCurrentNetwork(state)));
/**
 * Returns the whole slice, so any change within it renders the screen again; `useNetworks` reacts
 * only to a new list.
 */
export const useNetworkReducer = () => useSelector(({ network }: RootState) => network);
export const useNetworks = () => useSelector(({ network }: RootState) => network.networks);
export const useDefaultNetworkByChain = (chainType: ChainType, kind: NetworkKind) =>
  useSelector((state: RootState) => selectDefaultNetworkByChain(state, chainType, kind));
/**
 * Falls back to mainnet when the chain has no default of the kind that the environment asks for.
 * With EOS known only as a mainnet, 'DEVELOPMENT' finds no testnet and gives the mainnet; a chain
 * without either gives undefined.
 */
export const useDefaultNetworkByEnv = (chainType: ChainType, env?: string) =>
  useSelector(
    (state: RootState) =>
      selectDefaultNetworkByChain(state, chainType, getNetworkTypeByEnv(env)) ??
      selectDefaultNetworkByChain(state, chainType, 'mainnet'),
  );
export const useMigratedData = () => useSelector(({ network }: RootState) => network.migrated);
export const useIsNewMigrate = () => useSelector(({ network }: RootState) => network.settings.isNewMigrate);
/**
 * Picks the entry of one chain type inside the selector, so a switch on another chain doesn't
 * render this screen.
 */
export const useTestnetEnabled = (chainType: ChainType) =>
  useSelector((state: RootState) => networkTestnetEnabledState.get(state)[chainType]);

export const useChain = (id: string) => useSelector((state: RootState) => selectChain(state, id));
/**
 * Changes with every field of the device slice; a screen that needs only the versions is better
 * served by `useUsedVersions`.
 */
export const useDeviceReducer = () => useSelector(({ device }: RootState) => device);
export const useUsedVersions = () => useSelector(({ device }: RootState) => device.usedVersions);

export const useAssetToken = (id: string) => useSelector((state: RootState) => selectAssetToken(state, id));
export const useAssetTokens = () => useSelector(selectAllAssetTokens);
/** The wallet's native token on the network: null while there are no tokens at all, nothing without a match. */
export const useNativeToken = (wallet?: Pick<WalletRecord, 'id'>, network?: Pick<NetworkRecord, 'chainId'>) =>
  useSelector((state: RootState) => selectNativeToken(state, wallet?.id, String(network?.chainId)));

export const useFeatureToggleReducer = () => useSelector(selectFeatureToggleConfig);
/**
 * True only if the hidden list of the feature toggles names the running platform and version
 * exactly.
 */
export const useIsInReview = () => useSelector(selectIsInReview);
