import { is } from '@/base/is';
import { keyValueStorage } from '@/platform/keyValueStorage';

const KEY = 'RECENT_SEARCH_KEY';
const MAX_COUNT = 5;

/** Symbols of the tokens that were found by a search, the latest first; none where the entry can't be read. */
export async function readRecentSearches(): Promise<string[]> {
  try {
    const stored: unknown = JSON.parse((await keyValueStorage.getItem(KEY)) ?? '[]');
    return Array.isArray(stored) ? stored.filter((symbol) => is.string(symbol)) : [];
  } catch {
    return [];
  }
}

export async function rememberSearch(symbol: string): Promise<void> {
  const symbols = new Set([symbol, ...(await readRecentSearches())]);
  await keyValueStorage.setItem(KEY, JSON.stringify([...symbols].slice(0, MAX_COUNT)));
}
