import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { isEthereum } from '@/base/chainTypes';
import { doNothing } from '@/base/errorReporter';
import { isolateText, messageOf } from '@/base/text';
import { showWalletSwitcher } from '@/features/sheets/walletSelector/walletSwitcher';
import {
  AccountCard,
  ConnectionPage,
  connectionHeader,
  RightsCard,
} from '@/features/WalletConnect/ConnectionPage';
import { makeReport } from '@/features/WalletConnect/report';
import { TwoButtons } from '@/features/WalletConnect/TwoButtons';
import { WalletConnectV1Manager } from '@/features/WalletConnect/v1/WalletConnectV1Manager';
import { t } from '@/i18n/translate';
import { formatAddress } from '@/services/api/walletApi';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { color, Image, icon, StyleSheet } from '@/ui';
import { UnexpectedSheet } from '@/ui/modal/TouchPause';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import { NavigationService } from '@/ui/navigation/NavigationService';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { endOtherSessions } from '@/wallet/walletConnect/disconnect';
import { redirect } from '@/wallet/walletConnect/redirect';
import { SDK_ERRORS } from '@/wallet/walletConnect/sdkErrors';
import { emitUpdateSession, getSignClient } from '@/wallet/walletConnect/signClient';
import {
  approveNamespaces,
  getPeer,
  getProposedNamespaces,
  listNetworks,
  type NetworkRow,
  NetworkValidity,
  type ProposalEvent,
} from './proposal';
import { tellRequestFailed } from './tellRequestFailed';
import { noteAddress } from './toldAddresses';

const TIMEOUT = 10_000;
const SHOWN_NETWORKS = 5;

function Networks({ rows }: { rows: NetworkRow[] }) {
  const [isExpanded, setIsExpanded] = useState(false);
  const shown = isExpanded ? rows : rows.slice(0, SHOWN_NETWORKS);
  return (
    <View style={styles.chips}>
      {shown.map(({ name, valid }) => (
        <View key={name} style={styles.chip}>
          <Text style={[styles.chipText, chipColors[valid]]}>{name}</Text>
        </View>
      ))}
      {shown.length < rows.length ? (
        <Pressable accessibilityRole="button" style={styles.chip} onPress={() => setIsExpanded(true)}>
          <Text style={styles.chipText}>{t('wallet_connect_proposal_viewmore')}</Text>
          <Image source={icon.viewMoreArrow} style={styles.arrow} />
        </Pressable>
      ) : null}
    </View>
  );
}

/** Tells why the DApp can't be connected. */
function Notice({ rows }: { rows: NetworkRow[] }) {
  if (rows.length > 0 && rows.every(({ valid }) => valid === NetworkValidity.VALID)) return null;
  const isUnsupported = rows.length === 0 || rows.some(({ valid }) => valid === NetworkValidity.NOT_support);
  return (
    <View accessibilityRole="alert" style={[styles.notice, isUnsupported && styles.warning]}>
      <Image source={isUnsupported ? icon.warningTriangle : icon.warningBlue} style={styles.noticeIcon} />
      <Text style={styles.noticeText}>
        {t(
          isUnsupported
            ? 'wallet_connect_proposal_network_not_support'
            : 'wallet_connect_proposal_add_network',
        )}
      </Text>
    </View>
  );
}

const getEthereumAddress = () => {
  const { address, chainType } = selectCurrentWallet();
  return isEthereum(chainType) ? address : '';
};

/** What the user can do with a proposal; the first answer counts. */
function useAnswers(proposal: ProposalEvent, address: string) {
  const [busy, setBusy] = useState<'approving' | 'rejecting' | undefined>();
  const isBusy = useRef(false);
  const isConnected = useRef(false);
  const report = makeReport('wc2.0', getPeer(proposal));

  const begin = (task: typeof busy) => {
    if (isBusy.current) return false;
    isBusy.current = true;
    setBusy(task);
    return true;
  };
  const end = () => {
    isBusy.current = false;
    setBusy(undefined);
  };

  async function settle(): Promise<void> {
    const client = getSignClient();
    if (!client) throw new Error('network_error');
    const { id, params } = proposal;
    const { topic, acknowledged } = await client.approve({
      id,
      relayProtocol: params.relays[0]?.protocol,
      namespaces: approveNamespaces(getProposedNamespaces(proposal), address),
    });
    await noteAddress(topic, address, client.session.keys);
    const session = await acknowledged();
    // Those that can't be ended now stay behind the new one.
    WalletConnectV1Manager.killSession().catch(doNothing);
    endOtherSessions(session).catch(doNothing);
  }

  async function approve(): Promise<void> {
    if (!address || !begin('approving')) return;
    let isDismissed = false;
    let isTold = false;
    const timer = setTimeout(() => {
      isTold = true;
      end();
      tellRequestFailed(() => {
        isDismissed = true;
      });
    }, TIMEOUT);
    try {
      await settle();
      isConnected.current = true;
      report('confirm', { is_success: true });
      emitUpdateSession();
      if (!isDismissed) {
        const passProps = { isNewSession: true };
        NavigationService.replaceWithoutThrottle({ screen: 'WCSessionDetailScreen', passProps });
      }
      void redirect();
    } catch (error) {
      if (!isTold) tellRequestFailed();
      report('confirm', { is_success: false, message: messageOf(error) });
    } finally {
      clearTimeout(timer);
      end();
    }
  }

  async function reject(event: 'reject' | 'return'): Promise<void> {
    if (!begin('rejecting')) return;
    try {
      await getSignClient()?.reject({ id: proposal.id, reason: SDK_ERRORS.USER_REJECTED_METHODS });
      report(event);
      NavigationService.popToTop();
      void redirect();
    } catch (error) {
      if (event === 'reject') tellRequestFailed();
      else NavigationService.popToTop();
      report(event, { message: messageOf(error) });
    }
    end();
  }

  return {
    busy,
    isConnected,
    report,
    approve,
    deny: () => reject('reject'),
    leave: () => reject('return'),
  };
}

interface ProposalParams {
  proposal: ProposalEvent;
  /** The screen has gone, whatever the way. */
  onClosed: (isConnected: boolean) => void;
}

function Proposal({ proposal, onClosed, navigation, route }: Required<ScreenProps> & ProposalParams) {
  const [address, setAddress] = useState(getEthereumAddress);
  const peer = getPeer(proposal);
  const rows = listNetworks(getProposedNamespaces(proposal));
  const isValid = rows.length > 0 && rows.every(({ valid }) => valid === NetworkValidity.VALID);
  const { busy, isConnected, report, approve, deny, leave } = useAnswers(proposal, address);

  const closed = useRef(onClosed);
  useEffect(() => () => closed.current(isConnected.current), [isConnected]);

  const close = () => void leave();
  useScreenHandlers({
    close,
    onBackHandlerEvent: () => {
      close();
      return true;
    },
  });
  useLayoutEffect(() => {
    const button = { id: 'close', icon: icon.close, label: t('close') };
    navigation.setOptions({ headerLeft: () => renderHeaderButtons(route, button) });
  }, [navigation, route]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each proposal
  useEffect(() => {
    const network_list = rows.map(({ name }) => name).join(';');
    report('check', { is_success: true, network_list, is_support: isValid });
    if (!isValid || address) return;
    void showWalletSwitcher({ chainType: 'ETHEREUM', isHalfModal: true, onCancelSwitch: close }).then(
      (wallet) => (wallet.address ? setAddress(wallet.address) : close()),
    );
  }, [proposal.id]);

  return (
    <ConnectionPage
      peer={peer}
      desc={t('wallet_connect_allow_dapp_connect_wallet', { name: isolateText(peer.name) })}
      version="2.0"
      footer={
        <>
          <Notice rows={rows} />
          <TwoButtons
            title={t('approve')}
            approving={busy === 'approving'}
            denying={busy === 'rejecting'}
            invalid={!isValid || !address}
            onApprove={() => void approve()}
            onDeny={() => void deny()}
          />
        </>
      }
    >
      <AccountCard address={formatAddress(address)}>
        <Networks rows={rows} />
      </AccountCard>
      <RightsCard />
    </ConnectionPage>
  );
}

/** Another proposal that takes its place is answered by itself. */
const ProposalScreen = (props: Required<ScreenProps> & ProposalParams) => (
  <UnexpectedSheet key={props.proposal.id}>
    <Proposal {...props} />
  </UnexpectedSheet>
);

ProposalScreen.navigationOptions = connectionHeader;

/** Asks whether a DApp may connect over version 2. */
export const WCSessionProposalScreen = withScreenComponent(ProposalScreen);

const styles = StyleSheet.create({
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, marginTop: 8 },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    maxWidth: '100%',
    paddingHorizontal: 10,
    paddingVertical: 5,
    borderRadius: 14,
    backgroundColor: color.t9,
  },
  chipText: { flexShrink: 1, color: color.t2, fontSize: 13, lineHeight: 18 },
  arrow: { width: 14, height: 14 },
  notice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    marginBottom: 12,
    padding: 10,
    borderRadius: 8,
    backgroundColor: '#EAF5FD',
  },
  warning: { backgroundColor: '#FFF7E6' },
  noticeIcon: { width: 20, height: 20 },
  noticeText: { flex: 1, color: color.t4, fontSize: 13, lineHeight: 18 },
});

const chipColors = StyleSheet.create({
  valid: {},
  notAdd: { color: color.main },
  notSupport: { color: '#B26A00' },
});
