/*
 * Draws prepared rows, which are transactions, month headers and a header for pending ones, and
 * asks its parent for more as the end comes near. Loading, failure and paging are all decided by
 * the parent; this component picks what to show for them: an animation, a placeholder or the list.
 * When onMonthChange is given, scrolling also reports the month at the top, at a limited pace.
 * Callbacks that outlive a render read rows and handler from a ref.
 */
import { FlashList, type FlashListRef } from '@shopify/flash-list';
import { type ReactElement, type Ref, useCallback, useEffect, useImperativeHandle, useRef } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { FrozenWhileHidden } from '@/features/Common/pagedList/FrozenWhileHidden';
import { LoadMoreFooter } from '@/features/Common/pagedList/LoadMoreFooter';
import { onScrollReachEnd, type ScrollEndEvent } from '@/features/Common/pagedList/scrollEnd';
import { RefreshControl } from '@/features/Common/RefreshControl';
import { t } from '@/i18n/translate';
import { Image, Placeholder } from '@/ui';
import { renderCommonLottieLoading } from '@/ui/buttons/LottieLoading';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { color, icon, StyleSheet } from '@/ui/style';
import type { ListedTx } from './historyRecords';
import { formatMonth, type HistoryRow } from './historyRows';
import { ViewAllTxFooter } from './ViewAllTxFooter';

export type HistoryListHandle = FlashListRef<HistoryRow>;

interface Props {
  /**
   * Holds null while the animation or the bare placeholder stands in for the list, so callers must
   * check it.
   */
  ref?: Ref<HistoryListHandle>;
  rows: HistoryRow[];
  renderTx: (tx: ListedTx) => ReactElement;
  header?: ReactElement;
  emptyType?: 'NoData' | 'NoResult';
  emptyText: string;
  loading?: 'query' | 'pull' | 'more';
  /**
   * Matters just while there are no rows: it then swaps the empty text for an error with a retry
   * link.
   */
  hasFailed: boolean;
  hasNext: boolean;
  refresh: () => void;
  retry: () => void;
  loadMore: () => void;
  /** Of lists that end after some records: opens the full one, and whether this one has reached its end. */
  openAll?: () => void;
  /**
   * Stops loading further pages, even when hasNext is true.
   */
  isCapped?: boolean;
  /** Hears of the month at the top of the visible part; its own header is not drawn then. */
  onMonthChange?: (month: string) => void;
}

/** In milliseconds, between two looks at the month in view. */
const MONTH_PAUSE = 300;

/**
 * Keys have to be unique among the rows and stay with their row, as the list uses them to tell
 * rows apart after an update.
 */
const getKey = ({ key }: HistoryRow) => key;
/**
 * Recycles a view for rows of the same type, so a header is not rebuilt into a transaction.
 */
const getType = ({ type }: HistoryRow) => type;

const AllChip = ({ onPress }: { onPress: () => void }) => (
  <Pressable accessibilityRole="button" hitSlop={10} onPress={onPress} style={styles.chip}>
    <Text style={styles.chipText}>{t('all')}</Text>
    <Image source={icon.arrowRightGray} style={styles.chipArrow} />
  </Pressable>
);

/** Transactions under their months, which load page by page. */
export function HistoryList({
  ref,
  rows,
  renderTx,
  header,
  emptyType = 'NoData',
  emptyText,
  loading,
  hasFailed,
  hasNext,
  refresh,
  retry,
  loadMore,
  openAll,
  isCapped = false,
  onMonthChange,
}: Props) {
  const bottomInset = useBottomInset();
  const hasOwnMonthBar = Boolean(onMonthChange);

  const list = useRef<HistoryListHandle>(null);
  // Has no dependency list on purpose of the changing views: it runs after each render, so the
  // parent's ref follows when the list appears or goes away.
  useImperativeHandle(ref, () => list.current as HistoryListHandle);

  // handleScroll is made once and would otherwise keep the rows and handler of the first render.
  const latest = useRef({ rows, onMonthChange });
  latest.current = { rows, onMonthChange };
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Without this a pending look could still report a month after the list is gone.
  useEffect(() => () => clearTimeout(timer.current), []);
  // The first scroll event starts the timer and those within the next 300 ms are ignored. The
  // position is read when the timer fires, so the report tells where the list is by then. Events
  // at 0, 100 and 200 ms give one look at about 300 ms, and the next event starts a new timer.
  const handleScroll = useRef(() => {
    timer.current ??= setTimeout(() => {
      timer.current = undefined;
      // Frozen while another page covers it, the list is not to be asked.
      const top = list.current && latest.current.rows[list.current.getFirstVisibleIndex()];
      if (top && 'month' in top) latest.current.onMonthChange?.(top.month);
    }, MONTH_PAUSE);
  }).current;

  // A new renderTx or openAll makes a new function and the visible rows are drawn again, so
  // parents should keep both stable.
  const renderItem = useCallback(
    ({ item }: { item: HistoryRow }) => {
      if (item.type === 'tx') return renderTx(item.tx);
      if (item.type === 'pending') {
        return (
          <View style={styles.header}>
            <Text accessibilityRole="header" style={styles.month}>
              {t('tx_result_pending')}
            </Text>
            <Text style={styles.badge}>{item.count > 99 ? '99+' : item.count}</Text>
          </View>
        );
      }
      // The month bar above already names the first month. An empty view is drawn, but the row
      // stays in the data, so the indexes used by handleScroll still match.
      if (item.isFirst && hasOwnMonthBar) return <View />;
      return (
        <View style={styles.header}>
          <Text accessibilityRole="header" style={styles.month}>
            {formatMonth(item.month)}
          </Text>
          {item.isFirst && openAll ? <AllChip onPress={openAll} /> : null}
        </View>
      );
    },
    [renderTx, openAll, hasOwnMonthBar],
  );

  const isEmpty = rows.length === 0;
  // The early returns start here, after the last hook, since hooks must run in the same order on
  // each render.
  if (isEmpty && loading) return renderCommonLottieLoading();

  const placeholder = hasFailed ? (
    <Placeholder
      type="NoConnection"
      titles={[t('tx_detail_fetch_data_fail')]}
      linkTitle={t('tx_detail_retry')}
      onPress={retry}
      containerStyle={header && styles.placeholder}
    />
  ) : (
    <Placeholder type={emptyType} titles={[emptyText]} containerStyle={header && styles.placeholder} />
  );
  // A new choice of filters leaves the old records in place until it is answered.
  const isRefreshing = loading === 'pull' || (loading === 'query' && hasOwnMonthBar);
  // Used by both the empty page and the list, so the user can pull to refresh even with no
  // records.
  const pull = <RefreshControl refreshing={isRefreshing} onRefresh={refresh} />;
  // With a header the list is drawn even without rows, so that the header stays visible above the
  // placeholder.
  if (isEmpty && !header) {
    return (
      <ScrollView refreshControl={pull} contentContainerStyle={styles.emptyPage} style={styles.list}>
        {placeholder}
      </ScrollView>
    );
  }
  // Left undefined for a capped list, which switches off both triggers below: reaching the end and
  // the end of a momentum scroll.
  const more = isCapped ? undefined : loadMore;
  return (
    <FrozenWhileHidden>
      <FlashList
        ref={list}
        testID="historyList"
        data={rows}
        keyExtractor={getKey}
        getItemType={getType}
        renderItem={renderItem}
        ListHeaderComponent={header}
        ListEmptyComponent={placeholder}
        ListFooterComponent={
          isEmpty ? null : (
            <>
              <LoadMoreFooter visible={hasNext && !isCapped} isLoading={loading === 'more'} />
              {openAll ? <ViewAllTxFooter visible={!isCapped} onPress={openAll} /> : null}
            </>
          )
        }
        refreshControl={pull}
        onEndReached={more}
        onEndReachedThreshold={0.1}
        onMomentumScrollEnd={more && ((event: ScrollEndEvent) => onScrollReachEnd(event, more))}
        onScroll={hasOwnMonthBar ? handleScroll : undefined}
        // New payments at the top must not push the list out of place, nor pull it along.
        maintainVisibleContentPosition={{ disabled: true }}
        contentContainerStyle={{ paddingBottom: bottomInset }}
        style={styles.list}
      />
    </FrozenWhileHidden>
  );
}

/**
 * The badge is at least 18 wide and 18 high with a radius of 9, so a short count sits in a circle
 * and '99+' widens it to a pill.
 */
const styles = StyleSheet.create({
  list: { flex: 1, backgroundColor: color.white },
  header: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 15,
    backgroundColor: color.white,
  },
  month: { color: color.t2, fontSize: 15, fontWeight: '500' },
  badge: {
    marginLeft: 6,
    minWidth: 18,
    paddingHorizontal: 5,
    borderRadius: 9,
    overflow: 'hidden',
    backgroundColor: color.info,
    color: color.white,
    fontSize: 12,
    lineHeight: 18,
    textAlign: 'center',
  },
  chip: {
    height: 28,
    flexDirection: 'row',
    alignItems: 'center',
    marginLeft: 'auto',
    paddingLeft: 12,
    paddingRight: 6,
    borderRadius: 14,
    backgroundColor: color.t9,
  },
  chipText: { color: color.t4, fontSize: 13 },
  chipArrow: { width: 14, height: 14 },
  emptyPage: { flexGrow: 1 },
  placeholder: { paddingTop: 50, paddingBottom: 50 },
});
