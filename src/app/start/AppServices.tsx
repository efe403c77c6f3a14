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
import type { NetworkRecord } from '@/store/models/types';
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

function NativeTokenService() {
  const dispatch = useDispatch();
  const wallet = useCurrentWallet();
  const network = useCurrentNetwork();
  const nativeToken = useNativeToken(wallet, network);
  const { caip2, nativeCurrency } = network;
  const address = wallet?.address;

  // biome-ignore lint/correctness/useExhaustiveDependencies: records change more often than what matters here
  useEffect(() => {
    const token = wallet && findByChain(DEFAULT_TOKEN_LIST, wallet.chainType);
    if (!caip2 || !address || !token) return;
    const symbol = nativeCurrency?.symbol || token.symbol;
    if (nativeToken) {
      if (nativeToken.symbol !== symbol) dispatch(updateAssetToken({ id: nativeToken.id, symbol }));
      return;
    }
    dispatch(
      createAssetToken({
        ...token,
        symbol,
        logo: getNativeLogo(network, symbol, token),
        decimal: nativeCurrency?.decimals ?? token.decimal,
        chainId: network.chainId,
        walletAddress: address,
      }),
    );
  }, [caip2, address, Boolean(nativeToken), nativeCurrency?.symbol]);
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
