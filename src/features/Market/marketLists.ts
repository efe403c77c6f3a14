import type { SortMode } from '@/features/Exchange/rules/pairRules';
import type { AssetsQuery } from '@/services/api/market';
import type { QuotationRow } from './quotationRow';

export type SortKey = 'market_cap_usd' | 'volume' | 'price' | 'change';

export interface Sorting {
  sortKey?: SortKey;
  sortType: SortMode;
}

/** The most rows that the market service gives at once. */
export const PAGE_SIZE = 300;

const sortedFields = { market_cap_usd: 'cap', volume: 'qv', price: 'price', change: 'change' } as const;

/** Without a sorting, the rows keep the order of the service. */
export function sortPairs(rows: QuotationRow[], { sortKey, sortType }: Sorting): QuotationRow[] {
  if (!sortKey || sortType === 'normal') return rows;
  const field = sortedFields[sortKey];
  const direction = sortType === 'up' ? 1 : -1;
  return [...rows].sort((one, other) => direction * ((one[field] ?? 0) - (other[field] ?? 0)));
}

const nextTypes: Record<SortMode, SortMode> = { down: 'up', up: 'normal', normal: 'down' };

/** What a press on a column's title does to the sorting. */
export const toNextSorting = (current: Sorting, sortKey: SortKey): Sorting => ({
  sortKey,
  sortType: current.sortKey === sortKey ? nextTypes[current.sortType] : 'down',
});

export const getMarketCapParams = (
  sortKey: SortKey | undefined,
  sortType: SortMode,
  page = 0,
  size = PAGE_SIZE,
): AssetsQuery => ({
  page,
  size,
  orderBy: { attr: sortKey ?? 'market_cap_usd', isAsc: sortType === 'up' },
});
