/*
 * Draws a wallet's zkSync tokens with a bar of actions above them, and keeps the account fresh
 * while mounted. useRefresh starts updateTokens and ignores its result; what the page draws comes
 * from the store selectors. Withdraw and transfer go straight to the token selector, while a
 * deposit first passes through PreDepositModal, which leads either to the same selector or to the
 * receive screen. Each step that follows a sheet waits for waitForSheet before it opens the next
 * one.
 */
import { useEffect, useRef, useState } from 'react';
import { FlatList, Pressable, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { ADDRESS_ETH } from '@/base/constants';
import { doNothing } from '@/base/errorReporter';
import { ListSkeleton } from '@/features/Assets/home/list/ListSkeleton';
import { AssetRow } from '@/features/Assets/home/rows/AssetRow';
import { RefreshControl } from '@/features/Common/RefreshControl';
import { toAssetToken } from '@/features/Zksync/assetTokens';
import { PreDepositModal } from '@/features/Zksync/PreDepositModal';
import { updateTokens } from '@/features/Zksync/updateTokens';
import { getCacheKey, getZkSyncEnvMatchedEthereum } from '@/features/Zksync/zkConfig';
import {
  openDeposit,
  openHistory,
  openTransfer,
  openWithdraw,
  waitForSheet,
} from '@/features/Zksync/zksyncRoutes';
import { selectZksyncPendingTx, selectZksyncTokens, tokenDefaultSortFn } from '@/features/Zksync/zksyncState';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { waitForAuthDone } from '@/services/login/login';
import { selectCurrencyWithUnit, selectPrivacyMode } from '@/store/deviceSelectors';
import type { ZksyncToken } from '@/store/localData/featureRecords';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import type { RootState } from '@/store/state';
import { selectAssetTokenById, selectMainAssetTokenByWallet } from '@/store/tokens/tokenSelectors';
import { Placeholder } from '@/ui/elements/Placeholder';
import { Image } from '@/ui/icon/Image';
import { withModalName } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet, size } from '@/ui/style';

/**
 * In milliseconds, counted from the start of one read to the start of the next.
 */
const REFRESH_MS = 12_000;

/** Reads the account now and every few seconds, for as long as the page is there. */
function useRefresh({ address }: WalletRecord, network: NetworkRecord): () => void {
  // refresh is created once and would keep the address and network of the first render. Written on
  // each render, this ref gives a timer that was set earlier the current account.
  const latest = useRef({ address, network });
  latest.current = { address, network };
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Clearing the timer is not enough: the callback given to waitForAuthDone may still come after
  // the page has gone, and would start a new chain of timers that nothing stops.
  const isGone = useRef(false);
  // useRef keeps the function of the first render, so its identity is stable and the effect that
  // depends on it does not run again with each render.
  const refresh = useRef(() => {
    if (isGone.current) return;
    // Login, a pull and a change of account all call refresh. Dropping the waiting timer first
    // keeps a single chain: a pull 5 seconds after a read moves the next one to 12 seconds after
    // the pull.
    clearTimeout(timer.current);
    // Not awaited, so a slow read does not hold back the next one.
    void updateTokens(latest.current.address, latest.current.network);
    timer.current = setTimeout(refresh, REFRESH_MS);
  }).current;

  useEffect(() => {
    // React may clean up and run effects again on the same instance, as Strict Mode does in
    // development. The flag must be down before the effect below calls refresh, or that call would
    // return at once.
    isGone.current = false;
    // Logos and prices need a login.
    waitForAuthDone(refresh);
    return () => {
      isGone.current = true;
      clearTimeout(timer.current);
    };
  }, [refresh]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another account is read at once
  useEffect(refresh, [address, network.chainId]);
  return refresh;
}

/**
 * The order is that of the buttons. Each name is also the key of the icon, the label, the test id
 * and the form, so a new action needs an entry in each.
 */
const actions = ['withdraw', 'deposit', 'transfer'] as const;
type Action = (typeof actions)[number];

const ActionBar = ({ onPress }: { onPress: (action: Action) => void }) => (
  <View style={styles.actions}>
    {actions.map((action, index) => (
      <Pressable
        key={action}
        accessibilityRole="button"
        testID={`zksync-${action}`}
        onPress={() => onPress(action)}
        style={({ pressed }) => [styles.action, index > 0 && styles.separated, pressed && styles.pressed]}
      >
        <Image source={icon[action]} style={styles.actionIcon} />
        <Text numberOfLines={1} style={styles.actionText}>
          {t(action)}
        </Text>
      </Pressable>
    ))}
  </View>
);

/**
 * Tells in the selector which side the listed balances belong to: Ethereum for a deposit, zkSync
 * for the other two.
 */
const subTitles = {
  ethereum: { subTitle: 'Ethereum Network', subTitleColor: '#479FF4' },
  zksync: { subTitle: 'zkSync Network', subTitleColor: '#8C8DFC' },
};

const forms = { withdraw: openWithdraw, deposit: openDeposit, transfer: openTransfer };

/** The tokens of a wallet's account on zkSync, and what can be done with them. */
export function ZksyncWalletPage({ wallet }: { wallet: WalletRecord }) {
  // The selector ignores the state passed to it, but useSelector still runs it again after store
  // changes.
  const network = useSelector(() => selectNetworkByWallet(wallet));
  const tokens = useSelector((state: RootState) =>
    selectZksyncTokens(state, getCacheKey(wallet.address, network.chainId)),
  );
  const pendingTxs = useSelector(selectZksyncPendingTx);
  const privacyMode = useSelector(selectPrivacyMode);
  const { symbol: currencySymbol } = useSelector(selectCurrencyWithUnit);
  const [isDepositAsked, setIsDepositAsked] = useState(false);
  const refresh = useRefresh(wallet, network);

  // This return and the next must stay below the hooks, since React needs the same hooks in the
  // same order on every render.
  if (!wallet.id || !wallet.chainType) return null;
  // Without a zkSync network that matches the wallet's chain id, nothing below can work, so the
  // page explains this instead.
  const zkNetwork = getZkSyncEnvMatchedEthereum(network.chainId);
  if (!zkNetwork) return <Placeholder titles={[t('zksync_not_match_ethereum_node')]} />;

  // A copy with the balance held on Ethereum, or undefined if the store knows no such token there.
  // The original keeps its zkSync balance.
  const getOnEthereum = (token: ZksyncToken): ZksyncToken => {
    const { id } = toAssetToken(token, wallet, network);
    return { ...token, balance: selectAssetTokenById(id)?.balance?.toString() };
  };

  const chooseToken = (action: Action) => {
    // Before the first tokens are known there is nothing to choose from, so the press does
    // nothing.
    if (tokens.length === 0) return;
    const isDeposit = action === 'deposit';
    // A deposit offers every known token, sorted after the Ethereum balances are filled in. The
    // others need a readable balance: "0" stays, while undefined becomes NaN, fails the comparison
    // and drops out.
    const offered = isDeposit
      ? tokenDefaultSortFn(tokens.map(getOnEthereum))
      : tokens.filter(({ balance }) => Number(balance) >= 0);
    // The token is looked up again by address, so the form gets the one with the zkSync balance
    // even for a deposit, where the offered copies carry the Ethereum balance. An address that is
    // not found opens no form.
    const onSelected = async ({ address }: { address: string }) => {
      const token = tokens.find((known) => known.address === address);
      await waitForSheet();
      if (token) forms[action](token, wallet);
    };
    NavigationService.navigateWithoutThrottle(
      withModalName('TokenSelectorModal', {
        ...(isDeposit ? subTitles.ethereum : subTitles.zksync),
        tokens: offered.map((token) => toAssetToken(token, wallet, network)),
        currencySymbol,
        onSelected,
      }),
    );
  };

  // A deposit only raises the sheet here; chooseToken follows from its onDeposit.
  const handleAction = (action: Action) => {
    track(`wallet_zksync$${action}`);
    if (action === 'deposit') setIsDepositAsked(true);
    else chooseToken(action);
  };

  // Hides the sheet, waits, and only then runs the next step. A failure in the wait or the step
  // rejects the promise, which both callers swallow.
  const leaveSheet = async (goOn: () => void) => {
    setIsDepositAsked(false);
    await waitForSheet();
    goOn();
  };

  const receive = () =>
    NavigationService.navigateWithoutThrottle({
      screen: 'WalletReceive',
      passProps: {
        selectedWallet: wallet,
        selectedAssetToken: selectMainAssetTokenByWallet(wallet.id) ?? undefined,
        isZkSync: true,
      },
    });

  // Compares with the chain id of the matched zkSync network, not with that of the wallet's
  // network.
  const hasPendingDeposit = (token: ZksyncToken) =>
    pendingTxs.some(
      ({ type, address, chainId, contractAddress }) =>
        type === 'Deposit' &&
        address === wallet.address &&
        chainId === zkNetwork.chainId &&
        contractAddress === token.address,
    );
  // Zero balances are hidden with two exceptions: ETH, and a token whose first deposit is still on
  // its way. With ETH at 0, one token at 5 and another at 0, the first two are listed, and the
  // third joins them once it has a pending deposit.
  const shown = tokens.filter(
    (token) => Number(token.balance) > 0 || token.address === ADDRESS_ETH || hasPendingDeposit(token),
  );

  return (
    <View style={styles.page}>
      <ActionBar onPress={handleAction} />
      {tokens.length === 0 ? (
        <ListSkeleton />
      ) : (
        <FlatList
          data={shown}
          initialNumToRender={10}
          keyExtractor={({ address }) => address}
          refreshControl={<RefreshControl refreshing={false} onRefresh={refresh} />}
          ListHeaderComponent={
            <Text accessibilityRole="header" style={styles.title}>
              {t('asset')}
            </Text>
          }
          renderItem={({ item }) => (
            <AssetRow
              assetToken={toAssetToken(item, wallet, network)}
              currencySymbol={currencySymbol}
              privacyMode={privacyMode}
              onPress={() => openHistory(item, wallet)}
            />
          )}
        />
      )}
      <PreDepositModal
        visible={isDepositAsked}
        onHide={() => setIsDepositAsked(false)}
        onDeposit={() => void leaveSheet(() => chooseToken('deposit')).catch(doNothing)}
        onReceive={() => void leaveSheet(receive).catch(doNothing)}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  actions: {
    flexDirection: 'row',
    marginHorizontal: 15,
    marginBottom: 10,
    borderRadius: 10,
    backgroundColor: color.t9,
  },
  action: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    height: 48,
    paddingHorizontal: 2,
  },
  separated: { borderLeftWidth: size.pixel, borderLeftColor: color.t7 },
  pressed: { opacity: 0.5 },
  actionIcon: { width: 20, height: 20, marginRight: 4 },
  actionText: { flexShrink: 1, color: color.t2, fontSize: 14, lineHeight: 20 },
  title: {
    paddingHorizontal: 15,
    paddingVertical: 8,
    color: color.t2,
    fontSize: 16,
    lineHeight: 22,
    fontWeight: '500',
  },
});
