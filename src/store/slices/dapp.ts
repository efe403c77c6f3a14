/*
 * Holds the search history, the recently used dapps and the starred dapps, each newest first as
 * long as entries arrive through the ADD actions. Adding puts the entry at the front, drops an
 * older one with the same identity and cuts the list to its maximum. Keywords identify searches,
 * ids identify dapps. The SYNC and SORT actions replace a list as given, without removing
 * duplicates or trimming it.
 */
import { makeReducer, type Payload } from '@/store/slices/makeReducer';
import type { DappRow, DappState, SearchEntry } from '@/store/state';

export const MAX_HISTORY_LENGTH = 5;
export const MAX_RECENT_LENGTH = 30;
export const MAX_STAR_LENGTH = 30;

/**
 * The old row with this id is filtered out before the cut, so adding a known dapp moves it to the
 * front and takes over its new data without pushing another out. With 30 rows and a new id the
 * list reaches 31 and the last row falls off.
 */
const putFirst = (dapps: DappRow[], dapp: DappRow, maxLength: number) =>
  [dapp, ...dapps.filter(({ id }) => id !== dapp.id)].slice(0, maxLength);

const without = (dapps: DappRow[], dapp: { id: string }) => dapps.filter(({ id }) => id !== dapp.id);

const withoutKeyword = (history: SearchEntry[], entry: { keyword: string }) =>
  history.filter(({ keyword }) => keyword !== entry.keyword);

export const dappReducer = makeReducer<DappState>(
  { searchHistory: [], recentDapps: [], starDapps: [] },
  {
    // The same keyword searched again moves to the front instead of taking a second of the 5
    // places.
    ADD_SEARCH_HISTORY: (state, { payload }: Payload<SearchEntry>) => ({
      ...state,
      searchHistory: [payload, ...withoutKeyword(state.searchHistory, payload)].slice(0, MAX_HISTORY_LENGTH),
    }),
    REMOVE_SEARCH_HISTORY: (state, { payload }: Payload<{ keyword: string }>) => ({
      ...state,
      searchHistory: withoutKeyword(state.searchHistory, payload),
    }),
    CLEAR_SEARCH_HISTORY: (state) => ({ ...state, searchHistory: [] }),
    SYNC_DB_DAPP_SEARCH_HISTORY: (state, { payload }: Payload<SearchEntry[]>) => ({
      ...state,
      searchHistory: payload,
    }),

    ADD_RECENT_DAPP: (state, { payload }: Payload<DappRow>) => ({
      ...state,
      recentDapps: putFirst(state.recentDapps, payload, MAX_RECENT_LENGTH),
    }),
    REMOVE_RECENT_DAPP: (state, { payload }: Payload<{ id: string }>) => ({
      ...state,
      recentDapps: without(state.recentDapps, payload),
    }),
    CLEAR_RECENT_DAPP: (state) => ({ ...state, recentDapps: [] }),
    SYNC_DB_RECENT_DAPP: (state, { payload }: Payload<DappRow[]>) => ({ ...state, recentDapps: payload }),

    ADD_STAR_DAPP: (state, { payload }: Payload<DappRow>) => ({
      ...state,
      starDapps: putFirst(state.starDapps, payload, MAX_STAR_LENGTH),
    }),
    // The payload becomes the new list, so a row left out of it is no longer starred.
    SORT_STAR_DAPP: (state, { payload }: Payload<{ dapps: DappRow[] }>) => ({
      ...state,
      starDapps: payload.dapps,
    }),
    REMOVE_STAR_DAPP: (state, { payload }: Payload<{ id: string }>) => ({
      ...state,
      starDapps: without(state.starDapps, payload),
    }),
    CLEAR_STAR_DAPP: (state) => ({ ...state, starDapps: [] }),
    SYNC_DB_STAR_DAPP: (state, { payload }: Payload<DappRow[]>) => ({ ...state, starDapps: payload }),
  },
);
