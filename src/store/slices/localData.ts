/*
 * A flat key-value map in which each action sets one key and replaces its former value whole.
 */
import { makeReducer, type Payload } from '@/store/slices/makeReducer';
import type { LocalDataState } from '@/store/state';

export const localDataReducer = makeReducer<LocalDataState>(
  {},
  {
    DB_LOCAL_DATA_SYNC_REDUCE: (state, { payload }: Payload<{ key: string; value?: unknown }>) => ({
      ...state,
      [payload.key]: payload.value,
    }),
  },
);
