/*
 * Searches the market for a typed text and holds the text, the results and whether a search is
 * running. The text is shown at once, while earlier results stay until an answer replaces them.
 */
import { useRef, useState } from 'react';
import { track } from '@/services/analytics/analytics';
import { marketApi } from '@/services/api/market';
import { readAssetRows } from './marketAnswers';
import type { QuotationRow } from './quotationRow';

interface Search {
  keyword: string;
  isSearching: boolean;
  results: QuotationRow[];
}

/** Looks for what the user types; only the answer to the latest text counts. */
export function useMarketSearch() {
  const [search, setSearch] = useState<Search>({ keyword: '', isSearching: false, results: [] });
  const latest = useRef('');

  const type = async (keyword: string) => {
    latest.current = keyword;
    // Blank text starts no request, but it has already replaced the latest text, so an answer
    // still on its way is dropped.
    const isSearching = keyword.trim() !== '';
    setSearch(({ results }) => ({ keyword, isSearching, results }));
    if (!isSearching) return;
    // After a failure the earlier results stay.
    const found = await marketApi
      .searchPair(keyword.trim().toUpperCase())
      .then(readAssetRows)
      .catch(() => undefined);
    // Compares the text as typed, spaces included: ' eth' is sent as 'ETH', yet typing on to ' eth
    // ' outdates that request.
    if (latest.current !== keyword) return;
    if (found) track('market_quotation_search$result', { symbol: keyword });
    setSearch(({ results }) => ({ keyword, isSearching: false, results: found ?? results }));
  };
  return { ...search, type };
}
