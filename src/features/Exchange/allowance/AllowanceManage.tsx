/*
 * Shows a switch for each token whose allowance is known, and turns a press into an approval or
 * its withdrawal. The tokens come from the store and are filtered and sorted here, while
 * `useAllowances` reads their states. A press goes from the row to `change`, which stops at a
 * pending change or a missing balance and otherwise hands over to `changeAllowance`. Once that
 * reports a hash, `setPending` marks the row without waiting for the next read.
 */
import { FlashList } from '@shopify/flash-list';
import { memo, useCallback, useMemo, useRef } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { isEthereum } from '@/base/chainTypes';
import { ADDRESS_ETH } from '@/base/constants';
import { compareAddress } from '@/chains/ethereum/callData';
import { RefreshControl } from '@/features/Common/RefreshControl';
import { getTokenBalance } from '@/features/Exchange/rules/exchangeUtils';
import { QUANDREL_PROTOCOL } from '@/features/Exchange/rules/orderMath';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { selectQuandrelTokens } from '@/services/exchange/quandrelStore';
import type { TradableToken } from '@/services/exchange/types';
import { toHelpCenter } from '@/services/support/pages';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import type { RootState } from '@/store/state';
import { useCurrentWallet } from '@/store/storeHooks';
import { Image, Placeholder } from '@/ui';
import { renderCommonLottieLoading } from '@/ui/buttons/LottieLoading';
import { showAlert } from '@/ui/dialog/showAlert';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { innerFocusRing } from '@/ui/theme/focusRing';
import { changeAllowance, showPendingNotice } from './changeAllowance';
import type { AllowanceAndPending } from './readAllowance';
import { useAllowances } from './useAllowances';

const ABOUT_ALLOWANCES = '360002069334';

/**
 * A token without a chain type counts as one on Ethereum; the type is put in capitals first, so
 * its case doesn't matter.
 */
const isOnEthereum = ({ xChainType }: TradableToken) => !xChainType || isEthereum(xChainType.toUpperCase());

/** The tokens that the exchange can be allowed to take; none while its list holds only a place for them. */
const listAllowanceTokens = (tokens: TradableToken[]): TradableToken[] =>
  tokens
    .filter((token) => token.symbol && isOnEthereum(token))
    .filter((token) => !compareAddress(token.contractAddress, ADDRESS_ETH))
    .sort((one, other) => (one.symbol > other.symbol ? 1 : -1));

const getSwitch = ({ enough, pendingTx }: AllowanceAndPending) => {
  if (enough) return pendingTx ? icon.switchOpenPending : icon.switchOpen;
  return pendingTx ? icon.switchClosePending : icon.switchClose;
};

interface RowProps {
  token: TradableToken;
  state: AllowanceAndPending;
  onPress: (token: TradableToken, state: AllowanceAndPending) => void;
}

/**
 * memo helps only while `onPress` and `state` keep their identity, which is why the list passes
 * the stable `press`.
 */
const AllowanceRow = memo(function AllowanceRow({ token, state, onPress }: RowProps) {
  return (
    <Pressable
      role="switch"
      aria-checked={state.enough}
      aria-busy={Boolean(state.pendingTx)}
      aria-label={token.symbol}
      testID={`allowance-${token.symbol}`}
      onPress={() => onPress(token, state)}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <Text style={styles.symbol}>{token.symbol}</Text>
      <Image source={getSwitch(state)} />
    </Pressable>
  );
});

const Line = () => <View style={styles.line} />;

interface ListProps {
  wallet: WalletRecord;
  network: NetworkRecord;
}

function AllowanceList({ wallet, network }: ListProps) {
  const tradable = useSelector((state: RootState) => selectQuandrelTokens(state));
  // Memoized because the filter builds a new array each time, and `useAllowances` should see the
  // same list while the store's is unchanged.
  const tokens = useMemo(() => listAllowanceTokens(tradable), [tradable]);
  const { states, hasFailed, isPulling, pull, setPending } = useAllowances(tokens, wallet, network);
  const bottomInset = useBottomInset();
  // A ref and not state: it is set within the press itself, so a second press before the next
  // render already finds it true.
  const isPreparing = useRef(false);

  const change = async (token: TradableToken, { enough, pendingTx }: AllowanceAndPending) => {
    const { symbol } = token;
    // Pending comes first: the row's state may be about to flip, and another change would cross
    // the one under way.
    if (pendingTx) {
      showPendingNotice(token, enough);
      return;
    }
    // Applies to opening alone, so an allowance can be withdrawn with nothing left. Written as not
    // greater than 0 because a balance that isn't a number gives NaN, which fails the comparison
    // and counts as none.
    if (!enough && !(Number(getTokenBalance(token, wallet, network.chainId)) > 0)) {
      showAlert(null, t('$token_empty_balance', { symbol }));
      return;
    }
    if (isPreparing.current) return;
    isPreparing.current = true;
    const type = enough ? 'close' : 'open';
    await changeAllowance(
      { protocol: QUANDREL_PROTOCOL, token, enable: !enough, currentWallet: wallet, currentNetwork: network },
      {
        beforeSign: () => track('quandrel_iex_more_allowance$openoff', { symbol, type }),
        sendCallback: (hash) => {
          setPending(token, hash);
          track('quandrel_iex_more_allowance$change', { symbol, type });
        },
        errorCallback: (message) => track('quandrel_iex_more_allowance$change', { symbol, type, message }),
      },
    );
    isPreparing.current = false;
  };
  // The rows hold `press`, which keeps its identity, while the ref leads it to the `change` of the
  // latest render with its current wallet and network.
  const latest = useRef(change);
  latest.current = change;
  const press = useCallback<RowProps['onPress']>((token, state) => void latest.current(token, state), []);

  const refreshControl = <RefreshControl refreshing={isPulling} onRefresh={pull} />;
  // The loader is for the first read alone. If that read fails, the page below offers a retry; if
  // a later one fails, `states` is still there and the list stays.
  if (tokens.length > 0 && !states && !hasFailed) return renderCommonLottieLoading();
  if (tokens.length === 0 || !states) {
    // Spreading false adds nothing, so without a failure the plain NoData placeholder is shown.
    const failure = hasFailed && {
      type: 'NoConnection',
      titles: [t('quandrel_network_request_failed')],
      linkTitle: t('refresh'),
    };
    return (
      <ScrollView refreshControl={refreshControl} contentContainerStyle={styles.emptyPage}>
        <Placeholder type="NoData" {...failure} onPress={pull} />
      </ScrollView>
    );
  }
  // Tokens whose state isn't known yet get no row. `extraData` tells the list that rows depend on
  // more than their token, so that a changed state redraws them.
  return (
    <FlashList
      data={tokens.filter(({ contractAddress }) => states[contractAddress])}
      extraData={states}
      keyExtractor={({ contractAddress }) => contractAddress}
      renderItem={({ item }) => (
        <AllowanceRow
          token={item}
          state={states[item.contractAddress] ?? { enough: false, pendingTx: '' }}
          onPress={press}
        />
      )}
      ItemSeparatorComponent={Line}
      refreshControl={refreshControl}
      contentContainerStyle={{ paddingBottom: bottomInset }}
    />
  );
}

interface Params {
  /** There is one, so it isn't read. */
  protocol?: string;
}

function Screen() {
  const wallet = useCurrentWallet();
  const network = useSelector(() => selectNetworkByWallet(wallet));
  // The name must equal the id of the header button below, which is how its press finds this
  // handler.
  useScreenHandlers({ showTokenAllowanceQAModal: () => toHelpCenter(null, ABOUT_ALLOWANCES) });
  // Comes after the hooks, which must run in the same order on each render.
  if (!wallet) return null;
  // The key ties the list to one wallet on one network: when either changes it is mounted anew, so
  // states and a press in progress aren't carried over.
  return (
    <View style={styles.page}>
      <Text accessibilityRole="header" style={styles.tab}>
        {t('iex_quandrel_allowance_tab')}
      </Text>
      <AllowanceList key={`${wallet.id}-${network.chainId}`} wallet={wallet} network={network} />
    </View>
  );
}

Screen.navigationOptions = ({ route }: Required<ScreenProps>) => ({
  title: t('manage_allowance'),
  headerRight: () =>
    renderHeaderButtons(route, {
      id: 'showTokenAllowanceQAModal',
      testID: 'aboutAllowances',
      icon: icon.infoBlue2,
      label: t('help_center'),
    }),
});

/** Which tokens the exchange may take from the wallet. */
export const AllowanceManage = withScreenComponent<Params>(Screen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  emptyPage: { flexGrow: 1 },
  tab: { paddingHorizontal: 20, paddingTop: 18, paddingBottom: 8, color: color.t4, fontSize: 13 },
  row: {
    minHeight: 54,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 16,
    paddingHorizontal: 20,
    paddingVertical: 8,
    ...innerFocusRing,
  },
  pressed: { backgroundColor: color.t9 },
  symbol: { flexShrink: 1, color: color.t2, fontSize: 15 },
  line: { height: size.pixel, marginLeft: 20, backgroundColor: color.t8 },
});
