import { useEffect, useLayoutEffect, useMemo, useRef } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { isOmniToken } from '@/base/addresses/addresses';
import { type ChainType, isBitcoinLike, isEthereum } from '@/base/chainTypes';
import { LoadMoreFooter } from '@/features/Common/pagedList/LoadMoreFooter';
import { onScrollReachEnd } from '@/features/Common/pagedList/scrollEnd';
import { RefreshControl } from '@/features/Common/RefreshControl';
import { hasTokenProfile, TokenProfileButton } from '@/features/Common/tokens/TokenProfileButton';
import { useAccountNonce } from '@/features/TxHistory/speedUp/useAccountNonce';
import { selectIsOffline } from '@/store/localData/globalSelectors';
import type { RootState } from '@/store/state';
import { useCurrentNetwork, useCurrentWallet } from '@/store/storeHooks';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { filterTxsWithoutSpeeded } from '@/store/transactions/nonce';
import { deleteTxsByWalletIds, makeLagerUTXOTxSmallers } from '@/store/transactions/transactions';
import { selectTxsByAssetToken } from '@/store/transactions/txSelectors';
import { isSameChain } from '@/store/wallets/walletNetwork';
import { Placeholder } from '@/ui';
import { type ScreenProps, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';
import { selectChainById } from '@/wallet/trackers/chainRecords';
import { AssetActionBar } from './AssetActionBar';
import { AssetTxList } from './AssetTxList';
import type { AssetAccount } from './assetHistory';
import { BalanceChart } from './BalanceChart';
import { useAssetHistory } from './useAssetHistory';
import { refreshBalance, stopWaiting, useChainUpdates } from './useChainUpdates';
import { useTxTabs } from './useTxTabs';

interface Props extends ScreenProps {
  assetTokenId: string;
  title?: string;
  /** The token itself says so, too. */
  chainType?: ChainType;
  symbol?: string;
}

/** The page has slid in by then. */
const LOAD_DELAY = 350;

const hasBalanceChart = ({ wallet: { chainType }, token }: AssetAccount) =>
  isEthereum(chainType) || (isBitcoinLike(chainType) && !isOmniToken(token.address));

function AssetTxs(account: AssetAccount) {
  const { wallet, network, token } = account;
  const { tab, tabs } = useTxTabs();
  const isOffline = useSelector(selectIsOffline);
  const stored = useSelector((state: RootState) => selectTxsByAssetToken(state, token.id));
  const txs = useMemo(() => filterTxsWithoutSpeeded(stored, wallet.chainType), [stored, wallet.chainType]);
  const chain = useSelector((state: RootState) => selectChainById(state, wallet.chainType));
  const nonce = useAccountNonce({ address: wallet.address, chainType: wallet.chainType, network });
  const hasChart = hasBalanceChart(account);
  useChainUpdates(account, hasChart);
  const { load, loadMore, loading, hasFetched, isEnd } = useAssetHistory(account, tab);

  const latest = useRef({ account, txs });
  latest.current = { account, txs };
  useEffect(() => {
    const { wallet: opened } = latest.current.account;
    if (isBitcoinLike(opened.chainType)) makeLagerUTXOTxSmallers(latest.current.txs);
    let isGone = false;
    const timer = setTimeout(async () => {
      await load('open');
      if (!isGone) await stopWaiting(latest.current.account, latest.current.txs);
    }, LOAD_DELAY);
    return () => {
      isGone = true;
      clearTimeout(timer);
      deleteTxsByWalletIds([opened.id]);
    };
  }, [load]);

  const refresh = () => {
    if (hasChart) void refreshBalance(account);
    void load('pull');
  };
  const isFooterShown = tab === 'ALL' && (hasFetched || isOmniToken(token.address)) && !isEnd;
  return (
    <View style={styles.page}>
      <AssetTxList
        txs={txs}
        blockHeight={chain?.block?.[network.caip2]?.latest}
        hideUnit
        nonce={nonce}
        filterKey={tab}
        header={
          <View>
            {hasChart && <BalanceChart assetToken={token} wallet={wallet} isOffline={isOffline} />}
            <View style={styles.band} />
          </View>
        }
        tabs={tabs}
        footer={
          <LoadMoreFooter visible={isFooterShown} isLoading={loading === 'more' || loading === 'open'} />
        }
        refreshControl={<RefreshControl refreshing={loading === 'pull' && !isOffline} onRefresh={refresh} />}
        onMomentumScrollEnd={(event) => onScrollReachEnd(event, loadMore)}
        onEndReached={() => hasFetched && !isEnd && loadMore()}
      />
      <AssetActionBar isOffline={isOffline} assetToken={token} wallet={wallet} />
    </View>
  );
}

function Screen({ navigation, assetTokenId }: Props) {
  const wallet = useCurrentWallet();
  const network = useCurrentNetwork();
  const token = useSelector((state: RootState) => selectAssetTokenById(state, assetTokenId));
  // A link may name any token.
  const isOwn = token?.walletId === wallet?.id && isSameChain(token?.chainId, network.chainId);
  const hasProfile = isOwn && token && hasTokenProfile(token);

  useLayoutEffect(() => {
    navigation?.setOptions({
      headerRight: () => (hasProfile ? <TokenProfileButton assetToken={token} /> : null),
    });
  }, [navigation, token, hasProfile]);

  if (!wallet || !token || !isOwn) return <Placeholder type="NoData" />;
  return <AssetTxs key={`${token.id} ${network.id}`} wallet={wallet} network={network} token={token} />;
}

/** A token of the current wallet, on networks whose history the wallet server doesn't keep for accounts. */
export const AssetTxsScreen = withScreenComponent(
  Object.assign(Screen, {
    displayName: 'AssetTxsScreen',
    navigationOptions: ({ route }: Required<ScreenProps>) => ({
      title: (route.params as Partial<Props> | undefined)?.title ?? '',
    }),
  }),
);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  band: { height: 10, backgroundColor: color.t9 },
});
