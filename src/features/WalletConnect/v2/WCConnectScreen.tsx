import { useEffect } from 'react';
import { doNothing } from '@/base/errorReporter';
import { messageOf } from '@/base/text';
import { forgive } from '@/features/Dapp/flows/questions';
import { Connecting } from '@/features/WalletConnect/Connecting';
import { connectionHeader } from '@/features/WalletConnect/ConnectionPage';
import { makeReport, tellConnectFailed } from '@/features/WalletConnect/report';
import { t, tt } from '@/i18n/translate';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { getTopic } from '@/wallet/walletConnect/links';
import { createSignClient } from '@/wallet/walletConnect/signClient';
import { hasSession, noteConnecting } from '@/wallet/walletConnect/usedLinks';
import { getProposer } from './proposal';
import { subscribe } from './walletConnectV2Service';

const TIMEOUT = 10_000;

const report = makeReport('wc2.0');

/** Pairs with the DApp of the link, whose proposal then opens on top. Returns how to stop caring. */
function pair(uri: string): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let stopListening = doNothing;
  let isOver = false;
  const forgetLink = noteConnecting(uri);
  // Whoever opens the link again wants to be asked again.
  forgive(getProposer(getTopic(uri)));

  const stop = () => {
    isOver = true;
    clearTimeout(timer);
    stopListening();
  };
  const leave = () => {
    stop();
    forgetLink();
  };
  const fail = (message: string) => {
    if (isOver) return;
    leave();
    tellConnectFailed(message);
    report('check', { is_success: false, message });
  };

  async function connect(): Promise<void> {
    // The client would keep half a key, also for the whole link.
    if (!/[?&]symKey=[\da-f]{64}(&|$)/i.test(uri)) throw new Error('invalid_url');
    const client = await createSignClient().catch((error) => {
      report('initialize_error', { message: messageOf(error), from: 'others' });
      throw error;
    });
    subscribe();
    if (isOver) return;
    // Right after the start the sessions are not known before.
    if (hasSession(uri)) return NavigationService.popToTop();
    timer = setTimeout(() => fail(t('generate_new_qrcode_and_retry')), TIMEOUT);
    client.on('session_proposal', stop);
    stopListening = () => void client.off('session_proposal', stop);
    await client.pair({ uri });
  }
  connect().catch((error) => fail(tt(messageOf(error))));
  return leave;
}

function ConnectScreen({ uri }: { uri: string }) {
  useEffect(() => pair(uri), [uri]);
  return <Connecting text={t('wallet_connect_connecting')} />;
}

ConnectScreen.navigationOptions = connectionHeader;

/** Connects with a DApp elsewhere over version 2. */
export const WCConnectScreen = withScreenComponent(ConnectScreen);
