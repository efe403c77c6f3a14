import { useEffect } from 'react';
import { captureException, doNothing } from '@/base/errorReporter';
import { eventBus } from '@/base/eventBus';
import { messageOf } from '@/base/text';
import { IDENTITY_REMOVED_EVENT } from '@/store/identityActions';
import { useCurrentNetwork, useCurrentRpcUrl, useCurrentWallet } from '@/store/storeHooks';
import { handleWalletDeleted } from '@/wallet/walletConnect/disconnect';
import { emitUpdateSession, findSignClient } from '@/wallet/walletConnect/signClient';
import { makeReport } from './report';
import { WalletConnectV1Manager } from './v1/WalletConnectV1Manager';
import { subscribe, updateSession } from './v2/walletConnectV2Service';

/** Takes the sessions up again that were open when the app ended. */
async function restoreSessions(): Promise<void> {
  try {
    if (!(await findSignClient())) return;
    subscribe();
    emitUpdateSession();
  } catch (error) {
    makeReport('wc2.0')('initialize_error', { message: messageOf(error), from: 'app_launch' });
  }
}

const forgetWallet = (address: string) => {
  WalletConnectV1Manager.handleWalletDeleted(address);
  handleWalletDeleted(address).catch(captureException);
};

const endV1Session = () => void WalletConnectV1Manager.killSession().catch(doNothing);

/** Keeps the sessions with DApps elsewhere in step with wallet, network and connection. */
export function WalletConnectProvider({
  connectivityEvent,
}: {
  connectivityEvent: 'AppState/ConnectivityChange';
}) {
  const wallet = useCurrentWallet();
  const network = useCurrentNetwork();
  const rpcUrl = useCurrentRpcUrl();
  const address = wallet?.address;

  // biome-ignore lint/correctness/useExhaustiveDependencies: records change more often than what matters here
  useEffect(() => {
    if (!wallet || !address || !rpcUrl) return;
    WalletConnectV1Manager.updateSession(wallet, network);
    return () => WalletConnectV1Manager.resetInstance();
  }, [address, rpcUrl]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: as above
  useEffect(() => {
    void restoreSessions().then(() => wallet && updateSession(wallet));
  }, [address]);

  useEffect(() => {
    eventBus.on('wallet/deleted', forgetWallet);
    eventBus.on(IDENTITY_REMOVED_EVENT, endV1Session);
    eventBus.on(connectivityEvent, WalletConnectV1Manager.handleNetChange);
    return () => {
      eventBus.off('wallet/deleted', forgetWallet);
      eventBus.off(IDENTITY_REMOVED_EVENT, endV1Session);
      eventBus.off(connectivityEvent, WalletConnectV1Manager.handleNetChange);
    };
  }, [connectivityEvent]);
  return null;
}
