/*
 * Shows a token's balance and value on zkSync, its transactions by day, and the ways to withdraw,
 * deposit and transfer. `useHistory` polls the service, while balance, price and pending deposits
 * come from the store. Each round compares the history with the pending deposits: those found in
 * it are removed from the store, the others are followed further. `History` then lists what is
 * still pending above the days, and a deposit first asks in `PreDepositModal` where the money
 * comes from.
 */
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { Pressable, SectionList, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { dateLib } from '@/base/date';
import { doNothing } from '@/base/errorReporter';
import { formatAssetBalance, fromDecimalToUnit } from '@/base/format/numbers';
import { toBN } from '@/base/math';
import { BottomBar } from '@/features/Common/FormPage';
import { GrayScalesGate } from '@/features/Common/grayScale/GrayScalesGate';
import { RefreshControl } from '@/features/Common/RefreshControl';
import { hasTokenProfile, TokenProfileButton } from '@/features/Common/tokens/TokenProfileButton';
import { type TextKey, t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { selectCurrencyWithUnit } from '@/store/deviceSelectors';
import type { ZksyncPendingTx, ZksyncToken } from '@/store/localData/featureRecords';
import type { WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import type { RootState } from '@/store/state';
import { Loading } from '@/ui/buttons/Loading';
import { Spin } from '@/ui/buttons/Spin';
import { Placeholder } from '@/ui/elements/Placeholder';
import { Image } from '@/ui/icon/Image';
import { formatTokenLogo } from '@/ui/icon/logos';
import { withModalName } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { type ScreenProps, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { toAssetToken } from './assetTokens';
import { groupByDay, isSameHash, toHistoryItems, type ZksyncTxItem } from './historyItems';
import { PreDepositModal } from './PreDepositModal';
import { followDeposit } from './pendingDeposits';
import { zksyncRestClient } from './restClient';
import { getCacheKey, getZkConfig } from './zkConfig';
import { openDeposit, openTransfer, openWithdraw, waitForSheet } from './zksyncRoutes';
import {
  removeZksyncPendingTx,
  selectZksyncPendingTx,
  selectZksyncTokens,
  sortTxByTime,
} from './zksyncState';

interface Props {
  /** The page has none. */
  title?: string;
  token: ZksyncToken;
  wallet: WalletRecord;
}

const POLL_MS = 15_000;

/** The token's transactions, read again and again while the page is there. */
function useHistory({ token, wallet }: Props, pendingTxs: ZksyncPendingTx[]) {
  const { chainId } = selectNetworkByWallet(wallet);
  // Undefined until the first history has arrived, which tells loading apart from an account
  // without transactions.
  const [txs, setTxs] = useState<ZksyncTxItem[]>();
  const [isRefreshing, setIsRefreshing] = useState(false);
  const latest = useRef({ token, wallet, pendingTxs, chainId });
  // `update` is made once and would see the props of the first render for good. Writing them here
  // on each render lets it read the present ones.
  latest.current = { token, wallet, pendingTxs, chainId };
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Set when the page goes, since clearing the timer can't stop a request that is already under
  // way.
  const isGone = useRef(false);

  // The ref keeps the function of the first render, so that its identity never changes. Otherwise
  // the effect below would restart the polling with each render.
  const update = useRef(async (): Promise<void> => {
    clearTimeout(timer.current);
    // Wallet, token and chain are taken together before the request, so that the answer is read
    // with the values it was asked for.
    const { current } = latest;
    const { address } = current.wallet;
    try {
      const history = await zksyncRestClient.getAccountHistory(address, current.chainId);
      // Leaves before the store or the state is touched, and without setting another timer.
      if (isGone.current) return;
      // Pending deposits are read afresh from `latest`, as some may have been added or removed
      // during the request.
      for (const pending of latest.current.pendingTxs) {
        if (history.some(({ hash }) => isSameHash(hash, pending.hash))) removeZksyncPendingTx(pending.id);
        else followDeposit(pending);
      }
      setTxs(toHistoryItems(history, current.token, address));
    } catch {
      // The next round tries it again.
    }
    // A pull to refresh can overlap a round, and either may have set a timer by now. Without
    // clearing it, two chains of polling would go on side by side.
    clearTimeout(timer.current);
    // The pause starts when the round has ended: with a request of 5 seconds, rounds begin 20
    // seconds apart. A failed round gets here too, so polling goes on.
    if (!isGone.current) timer.current = setTimeout(update, POLL_MS);
  }).current;

  useEffect(() => {
    // An effect can be set up again after its cleanup, as React's strict mode does; without this
    // the flag would stay true and stop the polling.
    isGone.current = false;
    void update();
    return () => {
      isGone.current = true;
      clearTimeout(timer.current);
    };
  }, [update]);

  const refresh = async () => {
    setIsRefreshing(true);
    // `update` swallows failures of the request, so the indicator is also taken away when the
    // service doesn't answer.
    await update();
    setIsRefreshing(false);
  };
  return { txs, isRefreshing, refresh };
}

/**
 * Chooses label, sign and icon by type. Deposits and received transfers count as incoming, and a
 * key change has no sign. All the rest is outgoing: a 'Transfer' that isn't 'Receive' becomes
 * 'Send', and another type, such as a withdrawal, keeps its own name.
 */
function describe({ type, subType }: ZksyncTxItem): { label: string; sign: string; source: object } {
  if (type === 'Deposit') return { label: type, sign: '+', source: icon.deposit };
  if (type === 'Transfer' && subType === 'Receive') {
    return { label: 'Receive', sign: '+', source: icon.receive };
  }
  if (type === 'ChangePubKey') return { label: type, sign: '', source: icon.send };
  return { label: type === 'Transfer' ? 'Send' : type, sign: '-', source: icon.send };
}

/**
 * The status changes only the icon: it spins while pending and warns after a failure, but label
 * and sign stay. `timestamp` is in seconds, hence the factor 1000 before it is formatted.
 */
function Row({ item, onPress }: { item: ZksyncTxItem; onPress: () => void }) {
  const { label, sign, source } = describe(item);
  const isFailed = item.status === 'FAILED';
  return (
    <Pressable
      accessibilityRole="button"
      testID="zksyncTx"
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      {item.status === 'PENDING' ? (
        <Spin duration={800}>
          <Image source={icon.loading} style={styles.rowIcon} />
        </Spin>
      ) : (
        <Image source={isFailed ? icon.redWarn : source} style={styles.rowIcon} />
      )}
      <View style={styles.rowTexts}>
        <Text style={styles.rowLabel}>{label}</Text>
        <Text style={styles.rowTime}>{dateLib(item.timestamp * 1000).format('HH:mm:ss')}</Text>
      </View>
      <Text style={styles.rowAmount}>
        {sign}
        {formatAssetBalance(item.amount, 0, 2)}
      </Text>
    </Pressable>
  );
}

const MarketButton = ({ symbol }: { symbol: string }) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={t('market')}
    testID="zksyncMarket"
    hitSlop={20}
    onPress={() => NavigationService.navigate(withModalName('MarketDetailModal', { symbol }))}
    style={({ pressed }) => [styles.market, pressed && styles.pressed]}
  >
    <Image source={icon.trending} style={size.iconMini} />
  </Pressable>
);

/** One token of a zkSync account with its transactions. */
function History({ token, wallet, navigation }: Props & ScreenProps) {
  const network = useSelector(() => selectNetworkByWallet(wallet));
  // Runs before the screen is painted, so that the header doesn't first appear without its button.
  // Tokens without a profile get none.
  useLayoutEffect(() => {
    const assetToken = toAssetToken(token, wallet, network);
    if (!hasTokenProfile(assetToken)) return;
    navigation?.setOptions({ headerRight: () => <TokenProfileButton assetToken={assetToken} /> });
  }, [navigation, token, wallet, network]);

  const tokens = useSelector((state: RootState) =>
    selectZksyncTokens(state, getCacheKey(wallet.address, network.chainId)),
  );
  // The store's record wins over the one passed in, whose balance may be old. A token that is no
  // longer listed counts as empty: its balance becomes '0', whatever the passed record says.
  const current = tokens.find(({ address }) => address === token.address) ?? { ...token, balance: '0' };
  const { symbol: currencySymbol } = useSelector(selectCurrencyWithUnit);
  const { chainId } = getZkConfig(network.chainId);
  // A deposit belongs here only if account, chain and token all match; the same token on another
  // chain is left out. `filter` makes a new array, so the sorting in place doesn't touch the
  // store.
  const pendingTxs = useSelector(selectZksyncPendingTx)
    .filter(
      (tx) =>
        tx?.address === wallet.address && tx.chainId === chainId && tx.contractAddress === token.address,
    )
    .sort(sortTxByTime);
  const { txs, isRefreshing, refresh } = useHistory({ token, wallet }, pendingTxs);
  const [isDepositAsked, setIsDepositAsked] = useState(false);

  // Turns base units into whole tokens: '1500000' with 6 decimals becomes 1.5, which at a price of
  // 2 is shown as a value of 3. A missing balance or price counts as 0.
  const units = fromDecimalToUnit(current.balance || 0, token.decimal);
  // An empty pending group is left out altogether. With no day either, the list has no sections
  // and shows its empty component, which is the loading sign until `txs` is set and the
  // placeholder afterwards.
  const sections = [
    ...(pendingTxs.length > 0 ? [{ title: t('pending'), isPending: true, data: pendingTxs }] : []),
    ...groupByDay(txs ?? []).map((day) => ({ ...day, isPending: false })),
  ] as { title: string; isPending: boolean; data: ZksyncTxItem[] }[];

  // Hides the sheet and waits before going on, so that the next page isn't opened in the same
  // moment as the sheet starts to close.
  const leaveSheet = async (goOn: () => void) => {
    setIsDepositAsked(false);
    await waitForSheet();
    goOn();
  };
  const receive = () => {
    // Built from `current`, so that the receiving page gets the balance of the store and not the
    // one this page was opened with.
    const assetToken = toAssetToken(current, wallet, network);
    NavigationService.navigateWithoutThrottle({
      screen: 'WalletReceive',
      passProps: {
        selectedWallet: wallet,
        selectedAssetToken: assetToken,
        receivedToken: assetToken,
        isZkSync: true,
      },
    });
  };
  // Withdraw and transfer leave the page at once, while deposit only opens the sheet. Each name is
  // also the text key, the test ID's ending and part of the tracked event, as in
  // `wallet_zksync_token$withdraw`.
  const actions: { name: TextKey; run: () => void }[] = [
    { name: 'withdraw', run: () => openWithdraw(current, wallet) },
    { name: 'deposit', run: () => setIsDepositAsked(true) },
    { name: 'transfer', run: () => openTransfer(current, wallet) },
  ];

  return (
    <View style={styles.page}>
      <SectionList
        sections={sections}
        keyExtractor={({ hash }) => hash}
        refreshControl={<RefreshControl refreshing={isRefreshing} onRefresh={() => void refresh()} />}
        stickySectionHeadersEnabled={false}
        ListHeaderComponent={
          <View style={styles.head}>
            <Image source={formatTokenLogo(current)} style={styles.logo} />
            <Text testID="zksyncBalance" style={styles.balance}>
              {formatAssetBalance(units, 0, 2)} {token.symbol}
            </Text>
            <View style={styles.valueLine}>
              <Text style={styles.value}>
                {currencySymbol} {formatAssetBalance(units.times(toBN(current.price || 0)), 0, 4)}
              </Text>
              <GrayScalesGate hidden path="AssetsTab.ZKSync.ZKHistory.MarketDetailButton">
                <MarketButton symbol={token.symbol} />
              </GrayScalesGate>
            </View>
          </View>
        }
        renderSectionHeader={({ section }) => (
          <Text style={[styles.day, section.isPending && styles.pendingDay]}>{section.title}</Text>
        )}
        renderItem={({ item }) => (
          <Row
            item={item}
            onPress={() =>
              NavigationService.navigate({ screen: 'ZkTxDetail', passProps: { token, wallet, tx: item } })
            }
          />
        )}
        ListEmptyComponent={
          txs ? (
            <Placeholder type="NoResult" />
          ) : (
            <View style={styles.loading}>
              <Loading accessibilityLabel={t('loading')} />
            </View>
          )
        }
      />
      <BottomBar style={styles.actions}>
        {actions.map(({ name, run }, index) => (
          <Pressable
            key={name}
            accessibilityRole="button"
            testID={`zksyncToken-${name}`}
            onPress={() => {
              // Tracked before the action runs. For a deposit this counts the opening of the
              // sheet, whatever is chosen in it.
              track(`wallet_zksync_token$${name}`, { symbol: token.symbol });
              run();
            }}
            style={({ pressed }) => [styles.action, index > 0 && styles.separated, pressed && styles.pressed]}
          >
            <Text numberOfLines={1} style={styles.actionText}>
              {t(name)}
            </Text>
          </Pressable>
        ))}
      </BottomBar>
      <PreDepositModal
        visible={isDepositAsked}
        onHide={() => setIsDepositAsked(false)}
        onDeposit={() => void leaveSheet(() => openDeposit(current, wallet)).catch(doNothing)}
        onReceive={() => void leaveSheet(receive).catch(doNothing)}
      />
    </View>
  );
}

History.navigationOptions = { title: '' };

export const ZkHistory = withScreenComponent(History);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  head: { alignItems: 'center', paddingVertical: 20 },
  logo: { width: 48, height: 48, borderRadius: 24 },
  balance: { marginTop: 10, color: color.t2, fontSize: 24, lineHeight: 32, fontWeight: '500' },
  valueLine: { flexDirection: 'row', alignItems: 'center', marginTop: 2 },
  market: { marginLeft: 6 },
  value: { color: color.t4, fontSize: 14, lineHeight: 20 },
  day: { paddingHorizontal: 20, paddingVertical: 8, color: color.t4, fontSize: 13, lineHeight: 18 },
  pendingDay: { color: color.main },
  row: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 20, paddingVertical: 12 },
  pressed: { opacity: 0.5 },
  rowIcon: { width: 26, height: 26 },
  rowTexts: { flex: 1, marginLeft: 14 },
  rowLabel: { color: color.t2, fontSize: 15, lineHeight: 21 },
  rowTime: { color: color.t4, fontSize: 12, lineHeight: 17 },
  rowAmount: { marginLeft: 12, color: color.t2, fontSize: 16 },
  loading: { paddingTop: 60, alignItems: 'center' },
  actions: { flexDirection: 'row' },
  action: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    height: 52,
    paddingHorizontal: 6,
  },
  separated: { borderLeftWidth: size.pixel, borderLeftColor: color.t8 },
  actionText: { color: color.main, fontSize: 15 },
});
