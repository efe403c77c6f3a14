/*
 * Shows one token of the current wallet with its newest transactions. Screen takes the wallet, the
 * network and the live token record from the store, sets up the header and mounts TokenTxs, which
 * lists the records. That list begins with what the store holds, goes on with pages from the
 * server, and passes its newest records to updateNewTxs when it unmounts. Another wallet, network
 * or token means a new TokenTxs, while hasLeft sits in Screen and outlives such a change.
 */
import { useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { usePagedList } from '@/features/Common/pagedList/usePagedList';
import { hasTokenProfile, TokenProfileButton } from '@/features/Common/tokens/TokenProfileButton';
import { TokenRiskBanner } from '@/features/Common/tokens/TokenRiskBanner';
import type { Cursor } from '@/features/TxHistory/list/FilteredHistory';
import { HistoryList } from '@/features/TxHistory/list/HistoryList';
import { useHistoryHeader } from '@/features/TxHistory/list/historyHeader';
import {
  type ListedTx,
  MAX_SHOWN,
  PAGE_SIZE,
  toListedTx,
  updateNewTxs,
  withKnownStatus,
  withoutLabels,
} from '@/features/TxHistory/list/historyRecords';
import { groupByMonth } from '@/features/TxHistory/list/historyRows';
import { TokenTxItem } from '@/features/TxHistory/list/TokenTxItem';
import { t } from '@/i18n/translate';
import { getTxListByToken } from '@/services/api/walletApi';
import type { AssetTokenRecord, NetworkRecord, WalletRecord } from '@/store/models/types';
import type { RootState } from '@/store/state';
import { useCurrentNetwork, useCurrentWallet } from '@/store/storeHooks';
import { checkTokenRiskFromRiskInfo } from '@/store/tokens/risk';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import type { HistoryTx } from '@/store/transactions/historyTx';
import { selectTxsByToken } from '@/store/transactions/txSelectors';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { type ScreenProps, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { StyleSheet } from '@/ui/style';
import { TokenSummary } from './TokenSummary';

interface Props extends ScreenProps {
  assetToken: AssetTokenRecord;
}

interface TxsProps {
  assetToken: AssetTokenRecord;
  wallet: WalletRecord;
  network: NetworkRecord;
  onLeave: () => void;
}

function TokenTxs({ assetToken, wallet, network, onLeave }: TxsProps) {
  const { address: token } = assetToken;
  const { address: account } = wallet;
  const { caip2 } = network;
  // Read once at mount and then held, so later changes in the store neither reset the list nor
  // alter the starting records that updateNewTxs gets.
  const [cached] = useState(() => selectTxsByToken(assetToken, network) as HistoryTx[]);
  const bottomInset = useBottomInset();

  // Keeps its identity while account, token and network stay the same, so usePagedList gets a new
  // function only when the question changes. The first page has cursor 0.
  const load = useCallback(
    async (cursor: Cursor = 0) => {
      // The call takes a list of queries, of which there is one here. An answer without a body
      // counts as an empty page, but page itself has to be there.
      const { page, body = [] } = await getTxListByToken([
        { account, token, caip2, limit: PAGE_SIZE, cursor },
      ]);
      return {
        items: body.map(withKnownStatus).map(toListedTx),
        hasNext: page.next,
        cursor: page.nextCursor,
      };
    },
    [account, token, caip2],
  );
  const { items, ...paged } = usePagedList<ListedTx, Cursor>(load, { initialItems: cached.map(toListedTx) });
  // Items beyond MAX_SHOWN don't become rows. Exactly that many already count as capped below.
  const rows = useMemo(() => groupByMonth(items.slice(0, MAX_SHOWN)), [items]);

  // The next visit begins with the newest records.
  const latest = useRef(items);
  // Renewed in each render, because the cleanup below is made once and would otherwise still see
  // the items of the first render.
  latest.current = items;
  // The effect itself does nothing; its cleanup runs at unmount, as cached keeps its identity. It
  // hands over PAGE_SIZE records at most, however many pages were loaded.
  useEffect(
    () => () => updateNewTxs(cached, latest.current.slice(0, PAGE_SIZE).map(withoutLabels)),
    [cached],
  );

  const renderTx = useCallback((tx: ListedTx) => <TokenTxItem rawTx={tx} tokenAddress={token} />, [token]);
  const openAll = useCallback(
    () => NavigationService.navigate({ screen: 'TokenTxHistoryAll', passProps: { assetToken } }),
    [assetToken],
  );
  return (
    <View style={styles.page}>
      <HistoryList
        {...paged}
        rows={rows}
        renderTx={renderTx}
        header={<TokenSummary assetToken={assetToken} wallet={wallet} network={network} onLeave={onLeave} />}
        emptyText={t('tx_history_no_records')}
        openAll={openAll}
        isCapped={items.length >= MAX_SHOWN}
      />
      <TokenRiskBanner assetToken={assetToken} style={[styles.banner, { bottom: bottomInset + MARGIN }]} />
    </View>
  );
}

function Screen({ navigation, assetToken: given }: Props) {
  const wallet = useCurrentWallet();
  const network = useCurrentNetwork();
  // Its balance and price go on.
  const assetToken = useSelector((state: RootState) => selectAssetTokenById(state, given.id)) ?? given;
  const { symbol, isMain, riskInfo } = assetToken;
  useHistoryHeader(navigation, t('screen_tx_history_title', { symbol }), network.chainName);

  // Who has gone on from here needs no introduction to the token.
  const [hasLeft, setHasLeft] = useState(false);
  // The main token loses its button once the user has gone on, while other tokens keep theirs with
  // the tip turned off. A token that counts as a risk has none.
  const hasProfile =
    hasTokenProfile(assetToken) && !checkTokenRiskFromRiskInfo(riskInfo) && !(isMain && hasLeft);
  useLayoutEffect(() => {
    navigation?.setOptions({
      headerRight: () =>
        hasProfile ? <TokenProfileButton assetToken={assetToken} disableTip={hasLeft} /> : null,
    });
  }, [navigation, assetToken, hasProfile, hasLeft]);
  // Stays below the hooks, which must run in the same order with and without a wallet.
  if (!wallet?.address) return null;
  // A changed key makes React drop the old list and mount a new one, so records of two accounts
  // don't mix, and the old list's cleanup still hands over its own.
  return (
    <TokenTxs
      key={`${wallet.id} ${network.caip2} ${assetToken.address}`}
      assetToken={assetToken}
      wallet={wallet}
      network={network}
      onLeave={() => setHasLeft(true)}
    />
  );
}

/** A token of the current wallet: what it holds of it, and the newest movements. */
export const TokenTxHistory = withScreenComponent(Object.assign(Screen, { displayName: 'TokenTxHistory' }));

const MARGIN = StyleSheet.getScaledValue('height', 12);

const styles = StyleSheet.create({
  page: { flex: 1 },
  banner: { position: 'absolute', left: 15, right: 15, borderRadius: 8 },
});
