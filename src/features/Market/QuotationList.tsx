import { type ComponentType, type ReactElement, useCallback, useMemo, useRef, useState } from 'react';
import { FlatList, type ListRenderItem, View } from 'react-native';
import { useSelector } from 'react-redux';
import { dateLib } from '@/base/date';
import { RefreshControl } from '@/features/Common/RefreshControl';
import { logMarketQuotation } from '@/features/Exchange/rules/marketRules';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { selectIsOffline } from '@/store/localData/globalSelectors';
import { withModalName } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { type Sorting, type SortKey, sortPairs, toNextSorting } from './marketLists';
import { getRowLayout } from './QuotationRowFrame';
import type { QuotationRow } from './quotationRow';
import { type SortColumn, SortHeader } from './SortHeader';

interface Props {
  /** Under which analytics know the list. */
  name: 'marketcap' | 'defi' | 'watchlist';
  rows: QuotationRow[];
  updatedAt: number;
  isRefreshing: boolean;
  onRefresh: (sorting: Sorting) => void;
  columns: readonly SortColumn[];
  Row: ComponentType<{ pair: QuotationRow; onPress: (pair: QuotationRow) => void }>;
  emptyElement: ReactElement;
}

const orders = { down: 1, up: -1, normal: 0 } as const;

const getKey = ({ id }: QuotationRow) => id;

/** A market list that the user sorts and refreshes, and whose rows open their details. */
export function QuotationList({
  name,
  rows,
  updatedAt,
  isRefreshing,
  onRefresh,
  columns,
  Row,
  emptyElement,
}: Props) {
  const isOffline = useSelector(selectIsOffline);
  const [sorting, setSorting] = useState<Sorting>({ sortType: 'normal' });
  const sorted = useMemo(() => sortPairs(rows, sorting), [rows, sorting]);
  const list = useRef<FlatList>(null);

  const sort = (sortKey: SortKey) => {
    const next = toNextSorting(sorting, sortKey);
    setSorting(next);
    logMarketQuotation(sortKey, name, orders[next.sortType]);
    list.current?.scrollToOffset({ offset: 0, animated: false });
  };
  const refresh = () => {
    onRefresh(sorting);
    track('market_quotation$refresh', { from: name });
  };
  const openDetail = useCallback(
    (pair: QuotationRow) => {
      const params = name === 'watchlist' ? { pair } : { pair, isSlug: true };
      NavigationService.navigate(withModalName('MarketDetailModal', params));
      track('market_quotation_detail', { from: name, symbol: pair.id });
    },
    [name],
  );
  const renderItem: ListRenderItem<QuotationRow> = useCallback(
    ({ item }) => <Row pair={item} onPress={openDetail} />,
    [Row, openDetail],
  );

  return (
    <View style={styles.page}>
      <SortHeader columns={columns} sorting={sorting} onPress={sort} />
      <FlatList
        ref={list}
        testID={`marketList-${name}`}
        data={sorted}
        keyExtractor={getKey}
        renderItem={renderItem}
        getItemLayout={getRowLayout}
        initialNumToRender={10}
        windowSize={7}
        ListEmptyComponent={emptyElement}
        refreshControl={
          <RefreshControl
            refreshing={isRefreshing && !isOffline}
            onRefresh={refresh}
            title={`${t('today')} ${dateLib(updatedAt).format('HH:mm')}`}
          />
        }
        contentContainerStyle={styles.content}
        style={styles.page}
      />
    </View>
  );
}

const styles = { page: { flex: 1 }, content: { flexGrow: 1 } } as const;
