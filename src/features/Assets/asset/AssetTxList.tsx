import { type ReactElement, useMemo } from 'react';
import { FlatList, type FlatListProps } from 'react-native';
import { useSelector } from 'react-redux';
import { isEos } from '@/base/chainTypes';
import type { StoredTx } from '@/features/TxHistory/list/TxActions';
import { t } from '@/i18n/translate';
import type { RootState } from '@/store/state';
import { useCurrentNetwork } from '@/store/storeHooks';
import { getSortedTxs, type TxFilter } from '@/store/transactions/transactions';
import type { Tx } from '@/store/transactions/txRecord';
import { Placeholder } from '@/ui';
import { color, StyleSheet } from '@/ui/style';
import { selectChainById } from '@/wallet/trackers/chainRecords';
import { AssetTxItem } from './AssetTxItem';
import { EosAssetTxItem } from './EosAssetTxItem';

type ListProps = Pick<
  FlatListProps<StoredTx | null>,
  'onScroll' | 'refreshControl' | 'onMomentumScrollEnd' | 'onEndReached'
>;

interface Props extends ListProps {
  txs: Tx[];
  /** The latest of the wallet's network. */
  blockHeight?: number;
  hideUnit?: boolean;
  /** The account's next one. */
  nonce?: number;
  filterKey: TxFilter;
  /** Scrolls away above the records. */
  header: ReactElement;
  /** Stays at the top while the records scroll. */
  tabs: ReactElement;
  footer?: ReactElement;
}

const TABS = null;

/** The movements of a token, newest first. */
export function AssetTxList({
  txs,
  blockHeight,
  hideUnit,
  nonce,
  filterKey,
  header,
  tabs,
  footer,
  ...list
}: Props) {
  const { caip2, chainType } = useCurrentNetwork();
  const chain = useSelector((state: RootState) => selectChainById(state, chainType));
  const block = chain?.block?.[caip2];
  const rows = useMemo(() => [TABS, ...(getSortedTxs(txs) as StoredTx[])], [txs]);

  const renderTx = (tx: StoredTx, position: number) => {
    const item = { tx, filterKey, nonce, hideUnit, testID: `txListItem${position}` };
    return isEos(tx.chainType) ? (
      <EosAssetTxItem {...item} blockHeight={blockHeight} />
    ) : (
      <AssetTxItem {...item} block={block} />
    );
  };
  return (
    <FlatList
      {...list}
      testID="assetTxList"
      data={rows}
      extraData={[filterKey, nonce, block, blockHeight, tabs]}
      keyExtractor={(tx) => tx?.id ?? 'tabs'}
      renderItem={({ item, index }) => (item ? renderTx(item, index - 1) : tabs)}
      initialNumToRender={11}
      ListHeaderComponent={header}
      // The tabs come after the header.
      stickyHeaderIndices={[1]}
      ListFooterComponent={
        <>
          {txs.length === 0 && (
            <Placeholder type="NoData" titles={[t('no_content')]} containerStyle={styles.empty} />
          )}
          {footer}
        </>
      }
      onEndReachedThreshold={0.1}
      bounces={Boolean(list.refreshControl)}
      style={styles.list}
    />
  );
}

const styles = StyleSheet.create({
  list: { flex: 1, backgroundColor: color.white },
  empty: { flex: 0, paddingTop: 80, paddingBottom: 40 },
});
