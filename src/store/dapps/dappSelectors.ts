/*
 * Reads the DApp catalogue, the approvals, the blacklist and the user's own lists out of the
 * state. Most lookups combine `selectAllDapps` with an id, a host or a category. Recent and
 * starred rows are joined with the catalogue, whose entry takes precedence over what the row kept.
 */
import { getHostFromUrl } from '@/base/url';
import type { Dapp, DappRisk } from '@/store/localData/dappStates';
import * as states from '@/store/localData/dappStates';
import { selectValue } from '@/store/localData/selectValue';
import { newSelector } from '@/store/selectors';
import type { DappRow, RootState } from '@/store/state';

/** A DApp that the user has opened or starred: the catalogue's entry, or else what was kept of it. */
export type KnownDapp = Dapp | DappRow;

export const selectAllDapps = selectValue(() => states.dappsState);
export const selectSearchHistory = selectValue(() => states.dappSearchHistoryState);
export const selectHotSearchKeywords = selectValue(() => states.dappHotSearchState);
export const selectBanner = selectValue(() => states.dappBannerState);
export const selectCategorys = selectValue(() => states.dappCategoriesState);
export const selectBlacklist = selectValue(() => states.dappBlackListsState);
export const selectWalletConnectSessions = selectValue(() => states.walletConnectSessionsState);
export const selectIsAlwaysInjectWeb3 = newSelector(
  (state: RootState) => states.dappAlwaysInjectWeb3State.get(state),
  Boolean,
);

/**
 * An entry without a rank counts as 0 and so comes before those with a positive rank.
 */
const byRank = (one: Dapp, other: Dapp) => (one.rank ?? 0) - (other.rank ?? 0);

/** Texts such as "12-blockExplorer" name no entry of the catalogue. */
const findDapp = (dapps: Dapp[], id: unknown): Dapp | null =>
  (/^\d+$/.test(String(id)) && dapps.find((dapp) => dapp.id === Number(id))) || null;

/**
 * The id is tested as text and compared as a number, so 12 and '12' find the same entry; anything
 * else gives null.
 */
export const selectDappById = newSelector(
  selectAllDapps,
  (_: RootState, id: unknown) => id,
  (dapps, id) => findDapp(dapps, id),
);

/**
 * The order is that of the ranks, not of the ids. `filter` makes a new array, so `sort` does not
 * reorder the catalogue.
 */
export const selectRecommendDapps = newSelector(
  selectAllDapps,
  (state: RootState) => states.dappRecommendIdsState.get(state),
  (dapps, ids) => dapps.filter(({ id }) => ids.includes(id)).sort(byRank),
);

/**
 * An empty host gives null, an unknown one undefined. Entries whose url does not start with http
 * or https are passed over before their host is worked out.
 */
export const selectDappByHost = newSelector(
  selectAllDapps,
  (_: RootState, host: string) => host,
  (dapps, host) =>
    host ? dapps.find(({ url }) => /^https?:\/\//.test(url) && getHostFromUrl(url) === host) : null,
);

export const selectDappsByCategory = newSelector(
  selectAllDapps,
  (_: RootState, categoryId: number) => categoryId,
  (dapps, categoryId) => dapps.filter((dapp) => dapp.categoryId === categoryId).sort(byRank),
);

/** Whether pages of the host may see the address. */
export const selectIsApproved = newSelector(
  (state: RootState) => states.dappApproveCacheState.get(state),
  (_: RootState, host: string) => host,
  (hosts, host) => Object.hasOwn(hosts, host) && Boolean(hosts[host]),
);

export const selectBlacklistType = newSelector(
  selectBlacklist,
  (_: RootState, host: string) => host,
  (domains, host): DappRisk | '' => {
    // The leading dot makes matches end at label borders: 'App.Bad.test.' becomes '.app.bad.test'
    // and matches 'bad.test', while 'notbad.test' does not.
    const name = `.${host.toLowerCase().replace(/\.$/, '')}`;
    // The first matching domain in the record's order decides, even if a later one is more
    // specific.
    return Object.entries(domains).find(([domain]) => name.endsWith(`.${domain.toLowerCase()}`))?.[1] ?? '';
  },
);
export const selectIsInBlockBlacklist = newSelector(selectBlacklistType, (type) => type === 'BLOCK');
export const selectIsInWarningBlacklist = newSelector(selectBlacklistType, (type) => type === 'WARNING');

/** Of an entry that has left the catalogue nothing is known any more, not even its address. */
const describe = (rows: DappRow[], dapps: Dapp[]): KnownDapp[] =>
  rows
    .map((row) => findDapp(dapps, row.id) ?? { ...row, name: row.name || row.host })
    .filter(({ url }) => url);

/** Whether the user still sees the row. */
export const isDappShown = (row: DappRow): boolean => describe([row], selectAllDapps()).length > 0;

/**
 * Keeps the order of the stored rows. A row that is not in the catalogue shows its host if it has
 * no name, and is left out if it has no url.
 */
export const selectRecentDapps = newSelector(
  ({ dapp }: RootState) => dapp.recentDapps,
  selectAllDapps,
  describe,
);
export const selectStarDapps = newSelector(({ dapp }: RootState) => dapp.starDapps, selectAllDapps, describe);
/**
 * Compares ids strictly, so unlike `selectDappById` it does not find the number 12 by the text
 * '12'.
 */
export const selectStarDappById = newSelector(
  selectStarDapps,
  (_: RootState, id: unknown) => id,
  (dapps, id) => dapps.find((dapp) => dapp.id === id),
);
