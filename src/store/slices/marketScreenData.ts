/*
 * Keeps the list and the news of the market screen, each replaced whole by its own action without
 * touching the other.
 */
import { makeReducer, type Payload } from '@/store/slices/makeReducer';
import type { MarketScreenDataState } from '@/store/state';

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
