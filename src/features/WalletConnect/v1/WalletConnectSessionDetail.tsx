import { useEffect, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { isolateText, messageOf } from '@/base/text';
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
import { selectWalletConnectSessions } from '@/store/dapps/dappSelectors';
import { genWalletId } from '@/store/models/ids';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { Placeholder, Toast } from '@/ui';
import { type ScreenProps, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import type { V1Session } from './Connector';
import { WalletConnectV1Manager } from './WalletConnectV1Manager';

function findNetworkName(address: string): string {
  const wallet = selectWalletById(genWalletId('ETHEREUM', address));
  return (wallet && selectNetworkByWallet(wallet).chainName) ?? '';
}

function SessionDetail({ isNewSession, ...place }: Required<ScreenProps> & { isNewSession?: boolean }) {
  const session = useSelector(selectWalletConnectSessions)[0] as V1Session | undefined;
  const [isEnding, setIsEnding] = useState(false);
  const peer = session?.peerMeta && toPeerMeta(session.peerMeta);
  const report = useRef(makeReport('wc1.0', peer ?? undefined)).current;
  useDownButton(place);

  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the page opens
  useEffect(() => {
    if (isNewSession) tellState('success', `WalletConnect ${t('connected')}`);
    else report('window');
  }, []);

  if (!session || !peer) return <Placeholder type="NoConnection" titles={[t('no_connected_session')]} />;
  const [address = ''] = session.accounts;

  async function disconnect(): Promise<void> {
    setIsEnding(true);
    try {
      await WalletConnectV1Manager.killSession();
      leaveEndedSession();
      report('close');
    } catch (error) {
      setIsEnding(false);
      Toast.info(t('wallet_connect_request_error_content'));
      report('close', { message: messageOf(error) });
    }
  }

  return (
    <ConnectionPage
      peer={peer}
      desc={`${isolateText(peer.name)} ${t('has_connected_your_wallet')}`}
      version="1.0"
      footer={<DisconnectButton isEnding={isEnding} onPress={() => void disconnect()} />}
    >
      <AccountCard address={address}>
        <NetworkName name={findNetworkName(address)} />
      </AccountCard>
    </ConnectionPage>
  );
}

SessionDetail.navigationOptions = connectionHeader;

/** The DApp that is connected over version 1. */
export const WalletConnectSessionDetail = withScreenComponent(SessionDetail);
