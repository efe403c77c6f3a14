import { useEffect, useRef, useState } from 'react';
import { isolateText, messageOf } from '@/base/text';
import { useSessions } from '@/features/Common/walletConnect/useSessions';
import {
  AccountCard,
  ConnectionPage,
  connectionHeader,
  NetworkName,
} from '@/features/WalletConnect/ConnectionPage';
import { DisconnectButton } from '@/features/WalletConnect/DisconnectButton';
import { toPeerMeta } from '@/features/WalletConnect/peer';
import { leaveEndedSession, makeReport, tellState } from '@/features/WalletConnect/report';
import { useDownButton } from '@/features/WalletConnect/useDownButton';
import { t } from '@/i18n/translate';
import { Placeholder } from '@/ui';
import { type ScreenProps, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { disconnectSession } from '@/wallet/walletConnect/disconnect';
import { getSessionAddress, getSessionChains } from '@/wallet/walletConnect/signClient';
import { describeNetwork } from './proposal';
import { tellRequestFailed } from './tellRequestFailed';

function SessionScreen({ isNewSession, ...place }: Required<ScreenProps> & { isNewSession?: boolean }) {
  const [session] = useSessions();
  const [isEnding, setIsEnding] = useState(false);
  const peer = session && toPeerMeta(session.peer.metadata);
  const report = useRef(makeReport('wc2.0', peer)).current;
  useDownButton(place);

  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the page opens
  useEffect(() => {
    if (isNewSession && session) tellState('success', t('wallet_connect_connected'));
    else report('window');
  }, []);

  if (!session || !peer) {
    return <Placeholder type="NoConnection" titles={[t('wallet_connect_connected_wallet_load_fail')]} />;
  }

  async function disconnect(): Promise<void> {
    setIsEnding(true);
    try {
      await disconnectSession();
      leaveEndedSession();
      report('close');
    } catch (error) {
      setIsEnding(false);
      tellRequestFailed();
      report('close', { message: messageOf(error) });
    }
  }

  return (
    <ConnectionPage
      peer={peer}
      desc={t('wallet_connect_dapp_has_connected_wallet', { name: isolateText(peer.name) })}
      version="2.0"
      footer={<DisconnectButton isEnding={isEnding} onPress={() => void disconnect()} />}
    >
      <AccountCard address={getSessionAddress(session)}>
        {getSessionChains(session).map((caip2) => (
          <NetworkName key={caip2} name={describeNetwork(caip2).name} />
        ))}
      </AccountCard>
    </ConnectionPage>
  );
}

SessionScreen.navigationOptions = connectionHeader;

/** The DApp that is connected over version 2. */
export const WCSessionDetailScreen = withScreenComponent(SessionScreen);
