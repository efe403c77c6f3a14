/*
 * Stores visited hashes in two separate lists, in lower case so that lookups need no case handling
 * if they use lower case too. Each update replaces its list, accepts a single hash or several, and
 * empties the shared visited list.
 */
import { type OneOrMore, toList } from '@/base/lists';
import { makeReducer, type Payload } from '@/store/slices/makeReducer';
import type { InstantExRecordsState } from '@/store/state';

const toLowerCase = (hashes: OneOrMore<string>) => toList(hashes).map((hash) => hash.toLowerCase());

export const instantExRecordsReducer = makeReducer<InstantExRecordsState>(
  { visited: [], iexVisited: [], quandrelVisited: [] },
  {
    UPDATE_IEX_VISITED_RECORDS: (state, { payload }: Payload<OneOrMore<string>>) => ({
      ...state,
      visited: [],
      iexVisited: toLowerCase(payload),
    }),
    UPDATE_QUANDREL_VISITED_RECORDS: (state, { payload }: Payload<OneOrMore<string>>) => ({
      ...state,
      visited: [],
      quandrelVisited: toLowerCase(payload),
    }),
  },
);
