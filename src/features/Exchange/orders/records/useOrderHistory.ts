import { useCallback, useEffect, useRef, useState } from 'react';
import {
  hashOf,
  selectQuandrelVisitedRecords,
  updateQuandrelVisitedRecords,
} from '@/features/Exchange/parts/visitedOrders';
import { handleDexServerErrMsg } from '@/features/Exchange/rules/exchangeUtils';
import { quandrelApi } from '@/services/exchange/quandrelApi';
import type { OrderRecord } from '@/services/exchange/types';
import { dispatch } from '@/store/storeAccessor';
import { showAlert } from '@/ui/dialog/showAlert';

const PAGE_SIZE = 20;
const FINISHED = ['success', 'failed', 'timeout', 'invalid'];

interface OrderHistory {
  records: OrderRecord[];
  /** Only orders of this token are listed; the empty text stands for all. */
  symbol: string;
  /** The last one that was loaded. */
  page: number;
  isEnd: boolean;
  isLoading: boolean;
}

const NOTHING: OrderHistory = { records: [], symbol: '', page: 0, isEnd: false, isLoading: false };

export const keyOfRecord = ({ executeTxHash, txHash, timestamp }: OrderRecord): string =>
  executeTxHash || txHash || String(timestamp);

/** Finished orders leave the trading screen once their user has seen them here. */
function markAsSeen(records: OrderRecord[]): void {
  const seen = records.filter(({ status }) => FINISHED.includes(status)).map(hashOf);
  // Those of other wallets stay seen.
  dispatch(updateQuandrelVisitedRecords([...new Set([...selectQuandrelVisitedRecords(), ...seen])]));
}

const loadPage = (userAddr: string, symbol: string, page: number): Promise<OrderRecord[]> => {
  const query = { userAddr, page, perpage: PAGE_SIZE };
  return symbol
    ? quandrelApi.getOrdersHistoryByTradeToken({ ...query, token: symbol })
    : quandrelApi.getOrdersHistory(query);
};

/** A new order moves the others on, so that a page can repeat the end of the one before it. */
function append(records: OrderRecord[], found: OrderRecord[]): OrderRecord[] {
  const known = new Set(records.map(keyOfRecord));
  return [...records, ...found.filter((record) => !known.has(keyOfRecord(record)))];
}

/** The wallet's orders, page by page, all or those of one token. */
export function useOrderHistory(userAddr: string) {
  const [history, setHistory] = useState<OrderHistory>({ ...NOTHING, isLoading: true });
  /** What the list holds, to which a failed choice returns. */
  const loaded = useRef(NOTHING);
  const run = useRef(0);
  const isBusy = useRef(false);

  const load = useCallback(
    async (symbol: string, page: number) => {
      run.current += 1;
      const ownRun = run.current;
      isBusy.current = true;
      const isOvertaken = () => ownRun !== run.current;
      const before = page > 1 ? loaded.current.records : [];
      setHistory((current) => ({ ...current, symbol, isLoading: true }));
      try {
        const found = await loadPage(userAddr, symbol, page);
        if (isOvertaken()) return;
        const isEnd = found.length < PAGE_SIZE;
        loaded.current = { records: append(before, found), symbol, page, isEnd, isLoading: false };
        if (!symbol && page === 1) markAsSeen(found);
      } catch (error) {
        if (isOvertaken()) return;
        if (!symbol) showAlert('', handleDexServerErrMsg(error as Error));
      }
      isBusy.current = false;
      setHistory(loaded.current);
    },
    [userAddr],
  );

  useEffect(() => {
    loaded.current = NOTHING;
    void load('', 1);
    return () => {
      run.current += 1;
    };
  }, [load]);

  const choose = (symbol: string) => {
    if (!symbol) setHistory(NOTHING);
    void load(symbol, 1);
  };
  const loadMore = () => {
    const { symbol, page, isEnd } = loaded.current;
    if (!isBusy.current && (symbol || !isEnd)) void load(symbol, page + 1);
  };
  return { ...history, choose, loadMore };
}
