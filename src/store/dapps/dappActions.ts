/*
 * Changes the DApp values kept in local data and passes on to the caller what `set` returns.
 * Catalogue data, such as banners, categories and domains, replace the old value whole. Approved
 * hosts and the search history are instead worked out from the current value, by giving `set` a
 * function.
 */
import {
  type Dapp,
  type DappBanner,
  type DappCategory,
  type DappRisk,
  dappAlwaysInjectWeb3State,
  dappApproveCacheState,
  dappBannerState,
  dappBlackListsState,
  dappCategoriesState,
  dappHotSearchState,
  dappRecommendIdsState,
  dappSearchHistoryState,
  dappsState,
  type HotSearch,
  walletConnectSessionsState,
} from '@/store/localData/dappStates';
import { MAX_HISTORY_LENGTH } from '@/store/slices/dapp';
import type { SearchEntry } from '@/store/state';

// Each answers whether the value could be stored.

export const createDapp = (dapps: Dapp[]): boolean => dappsState.set(dapps);
export const updateBanner = (banners: DappBanner[]): boolean => dappBannerState.set(banners);
export const updateRecommendIds = (ids: number[]): boolean => dappRecommendIdsState.set(ids);
export const updateHotSearchKeywords = (keywords: HotSearch[]): boolean => dappHotSearchState.set(keywords);
export const updateBlacklist = (domains: Record<string, DappRisk>): boolean =>
  dappBlackListsState.set(domains);
export const updateCategory = (categories: Record<string, DappCategory[]>): boolean =>
  dappCategoriesState.set(categories);
export const updateWalletConnectSessions = (sessions: Record<string, unknown>[]): boolean =>
  walletConnectSessionsState.set(sessions);

/** True turns the privacy mode off: every page gets the address with its provider. */
export const updateWeb3Inject = (isAlwaysInjected: boolean): boolean =>
  dappAlwaysInjectWeb3State.set(isAlwaysInjected);

/** Lets these hosts see the address, beside those that may already. */
export const updateApproveCache = (hosts: Record<string, boolean>): boolean =>
  dappApproveCacheState.set((current) => ({ ...current, ...hosts }));
/**
 * Copies the record without this host. A host that is not in it leaves the content unchanged.
 */
export const removeApproveCache = (host: string): boolean =>
  dappApproveCacheState.set(({ [host]: _, ...others }) => others);
export const clearApproveCache = (): boolean => dappApproveCacheState.set({});

/**
 * Compares exactly, so keywords that differ in case count as two.
 */
const withoutKeyword = (history: SearchEntry[], keyword: string) =>
  history.filter((entry) => entry.keyword !== keyword);

export const clearSearchHistory = (): boolean => dappSearchHistoryState.set([]);

export function addSearchHistory(entry: SearchEntry): boolean {
  // An empty keyword is not stored, and the answer is false, as for a value that could not be
  // stored.
  if (!entry.keyword) return false;
  // The older entry goes before the list is cut, so repeating a keyword pushes no other out: with
  // a limit of 3, adding c to [a, b, c] gives [c, a, b].
  return dappSearchHistoryState.set((history) =>
    [entry, ...withoutKeyword(history, entry.keyword)].slice(0, MAX_HISTORY_LENGTH),
  );
}

export const removeSearchHistory = ({ keyword }: Pick<SearchEntry, 'keyword'>): boolean =>
  dappSearchHistoryState.set((history) => withoutKeyword(history, keyword));
