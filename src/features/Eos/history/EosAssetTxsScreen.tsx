/*
 * Shows the transactions of one token of an EOS account. The outer component finds the token, its
 * wallet and the network in the store and shows a placeholder unless the wallet is an EOS one. The
 * inner component reads the transactions from the store too, while useEosHistory fetches pages and
 * puts them there, so new rows reach the list through the store and the hook returns only progress
 * flags and fetch functions.
 */
import { useEffect, useLayoutEffect } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { type ChainType, isEos } from '@/base/chainTypes';
import { setProviderForWallet } from '@/chains/providers/setProvider';
import { AssetActionBar } from '@/features/Assets/asset/AssetActionBar';
import { AssetTxList } from '@/features/Assets/asset/AssetTxList';
import type { AssetAccount } from '@/features/Assets/asset/assetHistory';
import { useTxTabs } from '@/features/Assets/asset/useTxTabs';
import { LoadMoreFooter } from '@/features/Common/pagedList/LoadMoreFooter';
import { onScrollReachEnd } from '@/features/Common/pagedList/scrollEnd';
import { RefreshControl } from '@/features/Common/RefreshControl';
import { TokenProfileButton } from '@/features/Common/tokens/TokenProfileButton';
import { ToBrowser } from '@/features/TxHistory/detail/explorer';
import { selectIsOffline } from '@/store/localData/globalSelectors';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import type { RootState } from '@/store/state';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { deleteTxsByWalletIds } from '@/store/transactions/transactions';
import { selectTxsByAssetToken } from '@/store/transactions/txSelectors';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { Placeholder } from '@/ui';
import { type ScreenProps, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';
import { selectChainById } from '@/wallet/trackers/chainRecords';
import { useEosHistory } from './useEosHistory';

interface Props extends ScreenProps {
  assetTokenId: string;
  title?: string;
  /** The token itself says so, too. */
  chainType?: ChainType;
  symbol?: string;
}

function EosAssetTxs(account: AssetAccount) {
  const { wallet, network, token } = account;
  const { tab: filterKey, tabs } = useTxTabs();
  const isOffline = useSelector(selectIsOffline);
  // These rows are also handed to useEosHistory, which needs the current ones for its delayed
  // check of pending transactions.
  const txs = useSelector((state: RootState) => selectTxsByAssetToken(state, token.id));
  const chain = useSelector((state: RootState) => selectChainById(state, wallet.chainType));
  const { fetched, isLoading, refreshing, isEnd, fetchMore, fetchNew } = useEosHistory(account, txs);

  // Runs when the page closes or the wallet changes. It passes the wallet's id and not the
  // token's, so the cleanup isn't limited to the token shown here.
  useEffect(() => () => void deleteTxsByWalletIds([wallet.id]), [wallet.id]);

  // At the end of the history a link to the explorer takes the place of the loading footer. Until
  // then the footer is visible during a request and after the first page has come.
  const footer = isEnd ? (
    <ToBrowser account={wallet.address} network={network} />
  ) : (
    <LoadMoreFooter visible={isLoading || fetched} isLoading={isLoading} />
  );
  // Reaching the end of the list asks for more only if a first page has come, the end isn't known
  // and no request is running. The footer belongs to the tab 'ALL', because isEnd speaks of the
  // whole history and not of a filtered part. The refresh spinner is hidden while offline.
  return (
    <View style={styles.page}>
      <AssetTxList
        txs={txs}
        blockHeight={chain?.block?.[network.caip2]?.latest}
        hideUnit
        filterKey={filterKey}
        header={<View />}
        tabs={tabs}
        footer={filterKey === 'ALL' ? footer : undefined}
        refreshControl={
          <RefreshControl refreshing={refreshing && !isOffline} onRefresh={() => void fetchNew()} />
        }
        onMomentumScrollEnd={(event) => onScrollReachEnd(event, () => void fetchMore())}
        onEndReached={() => fetched && !isEnd && !isLoading && void fetchMore()}
      />
      <AssetActionBar isOffline={isOffline} assetToken={token} wallet={wallet} />
    </View>
  );
}

function Screen({ navigation, assetTokenId }: Props) {
  const token = useSelector((state: RootState) => selectAssetTokenById(state, assetTokenId));
  // Resources and registrations lead here from wallets that needn't be the current one.
  const wallet = useSelector((state: RootState) =>
    selectWalletById(state, token?.walletId ?? state.wallet.currentWalletId),
  );
  // The selector ignores the state it is given, but useSelector still runs it on each store
  // change, so a switch of network renders the page anew.
  const network = useSelector(() => selectNetworkByWallet(wallet));
  // Token and wallet are constants, so TypeScript takes both as present after the check of isShown
  // below.
  const isShown = token && wallet && isEos(wallet.chainType);

  // A layout effect sets the button before the screen is painted; it is removed again when there
  // is nothing to show.
  useLayoutEffect(() => {
    navigation?.setOptions({
      headerRight: () => (token && isShown ? <TokenProfileButton assetToken={token} /> : null),
    });
  }, [navigation, token, isShown]);
  // The hooks stand before the early return so that their order is the same in each render, hence
  // the check of the wallet inside.
  useEffect(() => {
    if (wallet && isEos(wallet.chainType)) setProviderForWallet(wallet);
  }, [wallet]);

  if (!isShown) return <Placeholder type="NoData" />;
  // Another token or network gives another key, which mounts the list afresh. Without it the
  // paging cursor and the end flag of the former history would be carried over.
  return <EosAssetTxs key={`${token.id} ${network.id}`} wallet={wallet} network={network} token={token} />;
}

/** The movements of a token of an EOS account. */
export const EosAssetTxsScreen = withScreenComponent(
  Object.assign(Screen, {
    displayName: 'EosAssetTxsScreen',
    navigationOptions: ({ route }: Required<ScreenProps>) => ({
      title: (route.params as Partial<Props> | undefined)?.title ?? '',
    }),
  }),
);

const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: color.white } });
