import { useEffect } from 'react';
import { useDispatch } from 'react-redux';
import { CONNECTIVITY_EVENT } from '@/app/lifecycle/lifecycle';
import { isEthereumMainnet } from '@/base/caip2';
import { DEFAULT_TOKEN_LIST, type NativeToken } from '@/base/chains';
import { chainTypes, findByChain, isEthereum } from '@/base/chainTypes';
import { getVersion } from '@/base/device';
import { setProvider } from '@/chains/providers/setProvider';
import { WalletConnectProvider } from '@/features/WalletConnect/WalletConnectProvider';
import { syncDbNotification } from '@/services/notifications/notifications';
import { syncDbRecentDapps, syncDbStarDapps } from '@/store/dapps/dappTables';
import { tryRealm } from '@/store/database/realm';
import { NOTIFICATIONS_TABLE_NAME, RECENT_DAPP_TABLE, STAR_DAPP_TABLE } from '@/store/database/schemas';
import { updateIsNewInstalled, updateUsedVersions } from '@/store/deviceActions';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { selectNetworkById } from '@/store/networks/networkSelectors';
import type { DappRow, NotificationRow } from '@/store/state';
import {
  useCurrentNetwork,
  useCurrentRpcUrl,
  useCurrentWallet,
  useDefaultNetworkByChain,
  useDefaultNetworkByEnv,
  useNativeToken,
  useUsedVersions,
  useWallets,
} from '@/store/storeHooks';
import { createAssetToken, updateAssetToken } from '@/store/tokens/tokenRecords';
import { selectMainAssetTokenByWallet } from '@/store/tokens/tokenSelectors';
import type { NewAssetToken } from '@/store/tokens/types';
import { blockTracker } from '@/wallet/trackers/blockTracker';

// Effects list the values that they follow: records change more often than what matters here.

function EosRpcService() {
  const network = useDefaultNetworkByEnv(chainTypes.EOS);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the start needs a first provider
  useEffect(() => setProvider(network), []);
  return null;
}

function NetworkRpcService() {
  const mainnet = useDefaultNetworkByChain(chainTypes.ETHEREUM, 'mainnet');
  const network = useCurrentNetwork();
  const rpcUrl = useCurrentRpcUrl();

  // biome-ignore lint/correctness/useExhaustiveDependencies: only the start needs a first provider
  useEffect(() => setProvider(mainnet), []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: records change more often than what matters here
  useEffect(() => {
    if (!rpcUrl) return;
    setProvider(network);
    blockTracker.start(network);
    return () => blockTracker.stop();
  }, [network.id, rpcUrl]);
  return null;
}

/** The logo is kept by its name, as in the default tokens. */
function getNativeLogo({ chainType, caip2 }: NetworkRecord, symbol: string, token: NativeToken): string {
  const isForeign = isEthereum(chainType) && !isEthereumMainnet(caip2) && symbol !== 'ETH';
  return isForeign ? 'icon.tokenPlaceholder' : token.logo;
}

/** The record of a wallet's coin on its network, as long as nothing else is known of it. */
function makeNativeToken({ chainType, address, networkConfig }: WalletRecord): NewAssetToken[] {
  const network = selectNetworkById(networkConfig?.currentId);
  const token = findByChain(DEFAULT_TOKEN_LIST, chainType);
  if (!network.caip2 || !address || !token) return [];
  const symbol = network.nativeCurrency?.symbol || token.symbol;
  return [
    {
      ...token,
      symbol,
      logo: getNativeLogo(network, symbol, token),
      decimal: network.nativeCurrency?.decimals ?? token.decimal,
      chainId: network.chainId,
      walletAddress: address,
    },
  ];
}

function NativeTokenService() {
  const dispatch = useDispatch();
  const wallets = useWallets();
  const wallet = useCurrentWallet();
  const network = useCurrentNetwork();
  const nativeToken = useNativeToken(wallet, network);
  const places = wallets.map(({ id, networkConfig }) => `${id} ${networkConfig?.currentId}`).join();

  // Payment codes and links also name wallets that were never opened.
  // biome-ignore lint/correctness/useExhaustiveDependencies: records change more often than what matters here
  useEffect(() => {
    const missing = wallets.filter(({ id }) => !selectMainAssetTokenByWallet(id)).flatMap(makeNativeToken);
    if (missing.length > 0) dispatch(createAssetToken(missing));
  }, [places, network.caip2, Boolean(nativeToken)]);

  const defaultSymbol = wallet && findByChain(DEFAULT_TOKEN_LIST, wallet.chainType)?.symbol;
  const symbol = network.nativeCurrency?.symbol || defaultSymbol;
  // biome-ignore lint/correctness/useExhaustiveDependencies: as above
  useEffect(() => {
    if (nativeToken && symbol && nativeToken.symbol !== symbol)
      dispatch(updateAssetToken({ id: nativeToken.id, symbol }));
  }, [nativeToken?.id, symbol]);
  return null;
}

/** Learns whether the app has been used before, and with which versions. */
function InstallFlagsService() {
  const dispatch = useDispatch();
  const wallets = useWallets();
  const usedVersions = useUsedVersions();

  // biome-ignore lint/correctness/useExhaustiveDependencies: decided once, at the start
  useEffect(() => {
    const version = getVersion();
    if (wallets.length === 0 && usedVersions[0] === version) return;
    dispatch(updateIsNewInstalled(false));
    if (usedVersions.at(-1) !== version) dispatch(updateUsedVersions(version));
  }, []);
  return null;
}

/** The services that follow the store; they show nothing. */
export function AppServices() {
  return (
    <>
      <EosRpcService />
      <NetworkRpcService />
      <WalletConnectProvider connectivityEvent={CONNECTIVITY_EVENT} />
      <NativeTokenService />
      <InstallFlagsService />
    </>
  );
}

/** Keeps the store's copies of three database tables current. */
export function TableSyncListeners() {
  const dispatch = useDispatch();

  useEffect(() => {
    tryRealm((realm) => {
      realm
        .objects<NotificationRow>(NOTIFICATIONS_TABLE_NAME)
        .addListener((rows) => dispatch(syncDbNotification([...rows])));
      realm
        .objects<DappRow>(RECENT_DAPP_TABLE)
        .sorted('time', true)
        .addListener((rows) => dispatch(syncDbRecentDapps([...rows])));
      realm
        .objects<DappRow>(STAR_DAPP_TABLE)
        .sorted('time', true)
        .addListener((rows) => dispatch(syncDbStarDapps([...rows])));
    });
    return () => {
      tryRealm((realm) => realm.removeAllListeners());
    };
  }, [dispatch]);
  return null;
}
