/*
 * Holds the filter choices of a history and loads its records page by page to match them. The
 * month and the other choices go into the query of load, usePagedList turns the loaded pages into
 * items and loading state, and groupByMonth makes rows of them for HistoryList. The list reports
 * the month in view back, which the filter bar shows while no month is chosen. The options of the
 * filters are loaded apart from the records, so either can fail without the other.
 */
import { type ReactElement, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { View } from 'react-native';
import { usePrevious } from '@/base/hooks';
import { usePagedList } from '@/features/Common/pagedList/usePagedList';
import { t } from '@/i18n/translate';
import type { TxFilterConfig, TxFilterSection, TxListPage } from '@/services/api/walletApi';
import type { HistoryTx } from '@/store/transactions/historyTx';
import { getArbListQuery, type HistoryQuery } from '@/store/transactions/transactions';
import { NO_FILTER } from '../filters/BizPickerModal';
import { TxFilterBar } from '../filters/TxFilterBar';
import { HistoryList, type HistoryListHandle } from './HistoryList';
import { type ListedTx, PAGE_SIZE, toListedTx, withKnownStatus } from './historyRecords';
import { groupByMonth } from './historyRows';

export type Cursor = number | string;

export interface PageQuery {
  limit: number;
  cursor: Cursor;
  query: HistoryQuery;
}

interface Props {
  /** Both must stay the same while they mean the same account. */
  loadPage: (query: PageQuery) => Promise<Pick<TxListPage, 'page'> & { body?: HistoryTx[] }>;
  /**
   * A new function here makes the effect below load the options again.
   */
  loadConfig: () => Promise<TxFilterConfig>;
  initialConfig: TxFilterConfig;
  hasFilters?: boolean;
  renderTx: (tx: ListedTx) => ReactElement;
}

/**
 * Accepts a missing or null section and gives a complete one: not shown, not forbidden, with no
 * options. Readers of the config can then go through option without a check.
 */
const readSection = <Option,>(section?: TxFilterSection<Option> | null): TxFilterSection<Option> => ({
  show: Boolean(section?.show),
  forbidden: Boolean(section?.forbidden),
  option: section?.option ?? [],
});

/** The service can leave out what it has no options for. */
const readConfig = ({ txTypes, toAddresses, status }: TxFilterConfig): TxFilterConfig => ({
  txTypes: readSection(txTypes),
  toAddresses: readSection(toAddresses),
  status: readSection(status),
});

/** A whole history, which the user can narrow down. */
export function FilteredHistory({ loadPage, loadConfig, initialConfig, hasFilters = true, renderTx }: Props) {
  const [selectDate, setDate] = useState('');
  const [selectBiz, setBiz] = useState(NO_FILTER);
  const [bizFilterConfig, setConfig] = useState(initialConfig);
  const [visibleMonth, setVisibleMonth] = useState('');

  // Becomes a new function when the account's loader or a filter changes, and stays the same
  // otherwise, so its identity stands for the query. The first page is asked for with cursor 0,
  // later ones with the cursor the service returned.
  const load = useCallback(
    async (cursor: Cursor = 0) => {
      const query = getArbListQuery({ selectDate, selectBiz });
      const { page, body = [] } = await loadPage({ limit: PAGE_SIZE, cursor, query });
      return {
        items: body.map(withKnownStatus).map(toListedTx),
        hasNext: page.next,
        cursor: page.nextCursor,
      };
    },
    [loadPage, selectDate, selectBiz],
  );
  const { items, ...paged } = usePagedList<ListedTx, Cursor>(load);
  const rows = useMemo(() => groupByMonth(items), [items]);

  const setFilterBizConfig = useCallback(
    async (callback?: (config?: TxFilterConfig) => void) => {
      // readConfig runs before the catch, so an answer that cannot be read counts as a failed
      // request.
      const config = await loadConfig()
        .then(readConfig)
        .catch(() => undefined);
      // After a failure the former options stay in place. The callback still runs, with undefined,
      // so that whoever waits for it can tell.
      if (config) setConfig(config);
      callback?.(config);
    },
    [loadConfig],
  );
  useEffect(() => {
    if (hasFilters) void setFilterBizConfig();
  }, [hasFilters, setFilterBizConfig]);

  // Another choice of filters begins at its newest record.
  const list = useRef<HistoryListHandle>(null);
  const { loading } = paged;
  const hadLoading = usePrevious(loading);
  // Acts just on the change from 'query' to something else, when the answer has arrived, and not
  // on pulls or further pages. The list may not be mounted then, as with no records, hence the
  // optional call.
  useEffect(() => {
    if (hadLoading === 'query' && loading !== 'query')
      list.current?.scrollToOffset({ offset: 0, animated: false });
  }, [hadLoading, loading]);

  return (
    <View style={{ flex: 1 }}>
      {hasFilters && (
        <TxFilterBar
          visibleMonth={visibleMonth || (items[0]?.dateStr ?? '')}
          selectDate={selectDate}
          setDate={setDate}
          selectBiz={selectBiz}
          setBiz={setBiz}
          bizFilterConfig={bizFilterConfig}
          setFilterBizConfig={setFilterBizConfig}
        />
      )}
      <HistoryList
        {...paged}
        ref={list}
        rows={rows}
        renderTx={renderTx}
        emptyType="NoResult"
        emptyText={t('tx_list_no_records')}
        onMonthChange={hasFilters ? setVisibleMonth : undefined}
      />
    </View>
  );
}
