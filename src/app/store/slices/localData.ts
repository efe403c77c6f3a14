/*
 * Keeps values by key; an action without a value leaves its key present but undefined.
 */
import { makeReducer } from '@/app/store/slices/makeReducer';
import type { LocalDataState } from '@/app/store/state';

export const localDataReducer = makeReducer<LocalDataState>(
  {},
  {
    DB_LOCAL_DATA_SYNC_REDUCE: (state, { payload }: { payload: { key: string; value?: unknown } }) => ({
      ...state,
      [payload.key]: payload.value,
    }),
  },
);
