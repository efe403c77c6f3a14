import { makeReducer } from '@/app/store/slices/makeReducer';
import type { InstantExRecordsState } from '@/app/store/state';

interface Hashes {
  payload: string | string[];
}

const toLowerCase = (hashes: string | string[]) => [hashes].flat().map((hash) => hash.toLowerCase());

export const instantExRecordsReducer = makeReducer<InstantExRecordsState>(
  { visited: [], iexVisited: [], quandrelVisited: [] },
  {
    UPDATE_IEX_VISITED_RECORDS: (state, { payload }: Hashes) => ({
      ...state,
      visited: [],
      iexVisited: toLowerCase(payload),
    }),
    UPDATE_QUANDREL_VISITED_RECORDS: (state, { payload }: Hashes) => ({
      ...state,
      visited: [],
      quandrelVisited: toLowerCase(payload),
    }),
  },
);
