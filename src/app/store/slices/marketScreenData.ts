/*
 * Holds a list and news, both empty at first; an update replaces one of them whole and never
 * merges with earlier entries.
 */
import { makeReducer, type Payload } from '@/app/store/slices/makeReducer';
import type { MarketScreenDataState } from '@/app/store/state';

export const marketScreenDataReducer = makeReducer<MarketScreenDataState>(
  { list: [], news: [] },
  {
    UPDATE_MARKET_SCREEN_DATA_LIST: (state, { payload }: Payload<unknown[]>) => ({
      ...state,
      list: payload,
    }),
    UPDATE_MARKET_QUANDREL_NEWS: (state, { payload }: Payload<unknown[]>) => ({
      ...state,
      news: payload,
    }),
  },
);
