import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { isEthereum } from '@/base/chainTypes';
import { doNothing } from '@/base/errorReporter';
import { isolateText, messageOf } from '@/base/text';
import { showWalletSwitcher } from '@/features/sheets/walletSelector/walletSwitcher';
import { Connecting } from '@/features/WalletConnect/Connecting';
import {
  AccountCard,
  ConnectionPage,
  connectionHeader,
  NetworkName,
  RightsCard,
} from '@/features/WalletConnect/ConnectionPage';
import { makeReport, tellConnectFailed } from '@/features/WalletConnect/report';
import { TwoButtons } from '@/features/WalletConnect/TwoButtons';
import { t, tt } from '@/i18n/translate';
import { formatAddress } from '@/services/api/walletApi';
import type { DEEPLINKS } from '@/store/dapps/constants';
import type { WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { icon, Toast } from '@/ui';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import { NavigationService } from '@/ui/navigation/NavigationService';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { disconnectSession } from '@/wallet/walletConnect/disconnect';
import { getParamsForUri } from '@/wallet/walletConnect/links';
import { noteConnecting } from '@/wallet/walletConnect/usedLinks';
import { WalletConnectV1Manager } from './WalletConnectV1Manager';

const TIMEOUT = 10_000;

const NO_PEER = { name: '', url: '', icons: [] };

interface Params {
  uri: string;
  currentWallet: WalletRecord;
  requestOriginatedFrom: DEEPLINKS;
}

interface Request {
  manager: WalletConnectV1Manager;
  wallet: WalletRecord;
}

const openSession = (isNewSession: boolean) =>
  NavigationService.replaceWithoutThrottle({
    screen: 'WalletConnectSessionDetail',
    passProps: { isNewSession },
  });

/** An Ethereum wallet, which the user chooses where another one is current; nothing when there is none. */
function chooseWallet(current: WalletRecord): Promise<WalletRecord | undefined> {
  if (isEthereum(current.chainType)) return Promise.resolve(current);
  return new Promise((resolve) => {
    void showWalletSwitcher({
      chainType: 'ETHEREUM',
      isHalfModal: true,
      afterSwitch: (wallet) => resolve(wallet.address ? wallet : undefined),
      onCancelSwitch: () => resolve(undefined),
    });
  });
}

/** Connects with the peer of the link until it asks. Every other end leaves no connection behind. */
function useRequest({ uri, currentWallet, requestOriginatedFrom }: Params): Request | undefined {
  const [request, setRequest] = useState<Request>();

  // biome-ignore lint/correctness/useExhaustiveDependencies: a link is opened once
  useEffect(() => {
    let manager: WalletConnectV1Manager | undefined;
    let timer: ReturnType<typeof setTimeout> | undefined;
    let isOver = false;
    const forgetLink = noteConnecting(uri);

    const stop = () => {
      isOver = true;
      forgetLink();
      clearTimeout(timer);
      // An approved connection goes on.
      if (manager?.connector && !manager.connector.connected) void manager.killSession();
    };
    const fail = (message: string) => {
      if (isOver) return;
      stop();
      tellConnectFailed(message);
      makeReport('wc1.0')('check', { is_success: false, message });
    };

    async function connect(): Promise<void> {
      const wallet = await chooseWallet(currentWallet);
      if (isOver) return;
      if (!wallet) return NavigationService.popToTop();
      if (WalletConnectV1Manager.isCurrentInstanceMatch(uri)) return openSession(false);
      timer = setTimeout(() => fail(t('generate_new_qrcode_and_retry')), TIMEOUT);
      const created = WalletConnectV1Manager.createInstance({
        uri,
        currentWallet: wallet,
        currentNetwork: selectNetworkByWallet(wallet),
        requestOriginatedFrom,
        redirectUrl: getParamsForUri(uri).redirectUrl,
      });
      manager = created;
      created.once('session_request', () => {
        clearTimeout(timer);
        if (isOver) return;
        setRequest({ manager: created, wallet });
        const peer = created.connector?.peerMeta ?? NO_PEER;
        makeReport('wc1.0', peer)('check', { is_success: true });
      });
    }
    connect().catch((error) => fail(tt(messageOf(error))));
    return stop;
  }, [uri]);

  return request;
}

function RequestView({ manager, wallet, navigation, route }: Required<ScreenProps> & Request) {
  const [peer] = useState(() => manager.connector?.peerMeta ?? NO_PEER);
  const isAnswered = useRef(false);
  const report = makeReport('wc1.0', peer);

  async function authorize(): Promise<void> {
    if (isAnswered.current) return;
    isAnswered.current = true;
    try {
      await manager.approve([wallet.address], selectNetworkByWallet(wallet).chainId);
      disconnectSession().catch(doNothing);
      openSession(true);
      report('confirm', { is_success: true });
    } catch (error) {
      isAnswered.current = false;
      Toast.info(tt(messageOf(error)));
      report('confirm', { is_success: false, message: messageOf(error) });
    }
    void manager.redirect();
  }

  async function refuse(event: 'reject' | 'return'): Promise<void> {
    if (isAnswered.current) return;
    isAnswered.current = true;
    await manager.killSession().catch(doNothing);
    NavigationService.popToTop();
    report(event);
    void manager.redirect();
  }

  useScreenHandlers({
    reject: () => refuse('return'),
    onBackHandlerEvent: () => {
      void refuse('return');
      return true;
    },
  });
  useLayoutEffect(() => {
    const button = { id: 'reject', icon: icon.close, label: t('close') };
    navigation.setOptions({ headerLeft: () => renderHeaderButtons(route, button) });
  }, [navigation, route]);

  return (
    <ConnectionPage
      peer={peer}
      desc={`${isolateText(peer.name)} ${t('request_connect_your_wallet')}`}
      version="1.0"
      footer={
        <TwoButtons
          title={t('authorize')}
          onApprove={() => void authorize()}
          onDeny={() => void refuse('reject')}
        />
      }
    >
      <AccountCard address={formatAddress(wallet.address)}>
        <NetworkName name={wallet.chainType} />
      </AccountCard>
      <RightsCard />
    </ConnectionPage>
  );
}

function NewSession({ navigation, route, ...params }: Required<ScreenProps> & Params) {
  const request = useRequest(params);
  if (request) return <RequestView navigation={navigation} route={route} {...request} />;
  return <Connecting text={`WalletConnect ${t('is_connectting_to_your_wallet')}`} />;
}

NewSession.navigationOptions = connectionHeader;

/** Connects with a DApp elsewhere over version 1, and asks whether it may. */
export const WalletConnectNewSession = withScreenComponent(NewSession);
