import { type ComponentType, memo, useCallback, useRef } from 'react';
import { FlatList, type ListRenderItem } from 'react-native';
import { shallowEqual, useSelector } from 'react-redux';
import { isArbitrum, isEthereumTransactionNeedUpgrade } from '@/base/caip2';
import { isCosmos, isEos, isNervos, isSubstrate } from '@/base/chainTypes';
import { TabButton, TabError, TabLoading } from '@/features/Assets/home/defi/TabStates';
import { AssetRow } from '@/features/Assets/home/rows/AssetRow';
import type { AssetRowProps } from '@/features/Assets/home/rows/AssetRowFrame';
import { CosmosAssetRow } from '@/features/Assets/home/rows/CosmosAssetRow';
import { hasAmount } from '@/features/Assets/home/rows/chainBalances';
import { NervosAssetRow } from '@/features/Assets/home/rows/NervosAssetRow';
import { SubstrateAssetRow } from '@/features/Assets/home/rows/SubstrateAssetRow';
import { RefreshControl } from '@/features/Common/RefreshControl';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { toHelpCenter } from '@/services/support/pages';
import { selectCurrencyWithUnit, selectPrivacyMode } from '@/store/deviceSelectors';
import { selectIsOffline } from '@/store/localData/globalSelectors';
import type { AssetTokenRecord, NetworkRecord, WalletRecord } from '@/store/models/types';
import { selectIsInReview } from '@/store/reviewFlag';
import { newSelector } from '@/store/selectors';
import type { RootState } from '@/store/state';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { isNotConfirmed, txStatus } from '@/store/transactions/statuses';
import { selectTxsByAddress } from '@/store/transactions/txSelectors';
import { Placeholder } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { StyleSheet } from '@/ui/style';
import { selectHasBalances, selectHomeTokenIds } from './homeTokens';
import { ListSkeleton } from './ListSkeleton';
import { useAssetRefresh } from './useAssetRefresh';

export const GET_TOKEN_FROM_ETHEREUM = '12716747842969';
export const GET_TOKEN_FROM_ARBITRUM = '5985219650457';

/** How many of the wallet's payments on the network are in no block yet. */
const selectWaitingTxCount = newSelector(
  (state: RootState, { address }: WalletRecord, network: NetworkRecord) =>
    selectTxsByAddress(state, address, network),
  (txs) => txs.filter(({ status }) => isNotConfirmed(status) && status !== txStatus.confirming).length,
);

interface Props {
  currentWallet: WalletRecord;
  network: NetworkRecord;
  isHomeVisible: boolean;
}

const isFilledList = (value: unknown) => Array.isArray(value) && value.length > 0;

function chooseRow(token: AssetTokenRecord): ComponentType<AssetRowProps> {
  const { chainType } = token;
  if (isCosmos(chainType) && [token.delegations, token.undelegations, token.rewards].some(isFilledList))
    return CosmosAssetRow;
  if (isNervos(chainType) && hasAmount(token.locked)) return NervosAssetRow;
  if (isSubstrate(chainType) && (hasAmount(token.reservedBalance) || hasAmount(token.lockedBalance)))
    return SubstrateAssetRow;
  return AssetRow;
}

interface ItemProps extends Pick<AssetRowProps, 'currentWallet' | 'onPress'> {
  id: string;
}

/** Follows its own token: a new balance draws one row anew. */
const AssetItem = memo(function AssetItem({ id, ...row }: ItemProps) {
  const assetToken = useSelector((state: RootState) => selectAssetTokenById(state, id));
  const privacyMode = useSelector(selectPrivacyMode);
  const { symbol } = useSelector(selectCurrencyWithUnit);
  if (!assetToken) return null;
  const Row = chooseRow(assetToken);
  return <Row {...row} assetToken={assetToken} privacyMode={privacyMode} currencySymbol={symbol} />;
});

function openToken(assetToken: AssetTokenRecord, { caip2 }: NetworkRecord): void {
  const { id, chainType, symbol } = assetToken;
  track('token_detail', { chainType, symbol, caip2, from: 'Assets' });
  if (isEthereumTransactionNeedUpgrade(caip2)) {
    NavigationService.navigate({ screen: 'TokenTxHistory', passProps: { assetToken } });
    return;
  }
  NavigationService.navigate({
    screen: isEos(chainType) ? 'EosAssetTxsScreen' : 'AssetTxsScreen',
    passProps: { title: symbol, assetTokenId: id, chainType, symbol },
  });
}

function EmptyList({ network }: Pick<Props, 'network'>) {
  const { chainType, caip2 } = network;
  if (!isEthereumTransactionNeedUpgrade(caip2)) return <ListSkeleton />;

  const openHelp = () => {
    track('wallet_blankguide', {
      actionType: 'click',
      chainType,
      caip2,
      url: '',
      title: 'how_to_get_tokens',
    });
    toHelpCenter('', isArbitrum(caip2) ? GET_TOKEN_FROM_ARBITRUM : GET_TOKEN_FROM_ETHEREUM);
  };
  const link = <TabButton accessibilityRole="link" title={t('how_to_get_tokens')} onPress={openHelp} />;
  return <Placeholder type="NoAssets" linkElement={link} containerStyle={styles.placeholder} />;
}

const getKey = (id: string) => id;

/** The tokens of the current wallet, kept up to date while the home page is in view. */
export const AssetList = memo(function AssetList({ currentWallet, network, isHomeVisible }: Props) {
  const tokenIds = useSelector(
    (state: RootState) => selectHomeTokenIds(state, currentWallet.id, network),
    shallowEqual,
  );
  const hasBalances = useSelector((state: RootState) => selectHasBalances(state, currentWallet.id, network));
  const waitingTxCount = useSelector((state: RootState) =>
    selectWaitingTxCount(state, currentWallet, network),
  );
  const isOffline = useSelector(selectIsOffline);
  const isInReview = useSelector(selectIsInReview);
  const { isFirstLoading, isRefreshing, refresh, retry } = useAssetRefresh({
    wallet: currentWallet,
    network,
    isHomeVisible,
    waitingTxCount,
    isOffline,
  });

  const latestNetwork = useRef(network);
  latestNetwork.current = network;
  const handlePress = useCallback((token: AssetTokenRecord) => openToken(token, latestNetwork.current), []);
  const renderItem: ListRenderItem<string> = useCallback(
    ({ item }) => <AssetItem id={item} currentWallet={currentWallet} onPress={handlePress} />,
    [currentWallet, handlePress],
  );

  const hasNothingToShow = hasBalances ? tokenIds.length === 0 && !isInReview : !isOffline;
  if (hasNothingToShow && isFirstLoading) return <TabLoading />;
  if (hasNothingToShow && !hasBalances) return <TabError onRetry={retry} />;
  return (
    <FlatList
      // Another wallet's list begins at its top.
      key={`${currentWallet.id} ${network.id}`}
      testID="assetList"
      data={tokenIds}
      keyExtractor={getKey}
      renderItem={renderItem}
      initialNumToRender={10}
      windowSize={7}
      ListEmptyComponent={<EmptyList network={network} />}
      refreshControl={
        <RefreshControl refreshing={isRefreshing && !isOffline} onRefresh={() => void refresh()} />
      }
      contentContainerStyle={styles.content}
      style={styles.list}
    />
  );
});

const styles = StyleSheet.create({
  list: { flex: 1 },
  content: { flexGrow: 1, paddingBottom: 20 },
  placeholder: { paddingBottom: '20%' },
});
