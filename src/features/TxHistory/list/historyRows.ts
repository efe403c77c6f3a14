import type { ListedTx } from './historyRecords';

export type HistoryRow =
  | { type: 'month'; key: string; month: string; isFirst: boolean }
  | { type: 'pending'; key: string; count: number }
  | { type: 'tx'; key: string; month: string; tx: ListedTx };

/** The records under a header for each month; of a record that pages bring twice, the first counts. */
export function groupByMonth(txs: ListedTx[]): HistoryRow[] {
  const months = new Map<string, Map<string, HistoryRow>>();
  const seen = new Set<string>();
  for (const tx of txs) {
    const key = `${tx.id} ${tx.txType}`;
    if (seen.has(key)) continue;
    seen.add(key);
    const month = tx.dateStr;
    const rows = months.get(month) ?? new Map<string, HistoryRow>();
    months.set(month, rows.set(key, { type: 'tx', key, month, tx }));
  }
  return [...months].flatMap(([month, rows], index) => [
    { type: 'month', key: month, month, isFirst: index === 0 },
    ...rows.values(),
  ]);
}

export const formatMonth = (month: string): string => month.replace('-', ' - ');
