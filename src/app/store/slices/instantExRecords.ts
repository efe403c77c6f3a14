/*
 * Keeps lists of visited hashes; each action replaces its own list whole, empties `visited` and
 * leaves the third list alone.
 */
import { makeReducer, type Payload } from '@/app/store/slices/makeReducer';
import type { InstantExRecordsState } from '@/app/store/state';

type Hashes = string | string[];

/**
 * Takes one hash or many: `'0xAB'` and `['0xAB']` both give `['0xab']`.
 */
const toLowerCase = (hashes: Hashes) => [hashes].flat().map((hash) => hash.toLowerCase());

export const instantExRecordsReducer = makeReducer<InstantExRecordsState>(
  { visited: [], iexVisited: [], quandrelVisited: [] },
  {
    UPDATE_IEX_VISITED_RECORDS: (state, { payload }: Payload<Hashes>) => ({
      ...state,
      visited: [],
      iexVisited: toLowerCase(payload),
    }),
    UPDATE_QUANDREL_VISITED_RECORDS: (state, { payload }: Payload<Hashes>) => ({
      ...state,
      visited: [],
      quandrelVisited: toLowerCase(payload),
    }),
  },
);
