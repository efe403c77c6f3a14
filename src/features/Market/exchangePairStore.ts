import type { TradingPair } from '@/services/api/market';
import { selectEnv } from '@/store/localData/globalSelectors';
import { newSelector } from '@/store/selectors';
import type { ExchangePairState, RootState } from '@/store/state';

type PairId = TradingPair['id'];

export const ADD_TO_WATCHLIST = 'ADD_TO_WATCHLIST';
export const REMOVE_FROM_WATCHLIST = 'REMOVE_FROM_WATCHLIST';
export const UPDATE_WATCHLIST = 'UPDATE_WATCHLIST';
export const UPDATE_EXCHANGE_RATE = 'UPDATE_EXCHANGE_RATE';
export const ADD_TO_OPTIONAL = 'ADD_TO_OPTIONAL';
export const REMOVE_FROM_OPTIONAL = 'REMOVE_FROM_OPTIONAL';
export const UPDATE_ADDED_OPTIONAL = 'UPDATE_ADDED_OPTIONAL';
export const UPDATE_REMOVED_OPTIONAL = 'UPDATE_REMOVED_OPTIONAL';

export const addToWatchlist = (pairId: string) => ({ type: ADD_TO_WATCHLIST, payload: { pairId } });
export const removeFromWatchlist = (pairId: string) => ({ type: REMOVE_FROM_WATCHLIST, payload: { pairId } });
export const updateWatchlist = (list: string[]) => ({ type: UPDATE_WATCHLIST, payload: { list } });
export const updateExchangeRates = (rates: Record<string, number>) => ({
  type: UPDATE_EXCHANGE_RATE,
  payload: { rates },
});

// Each environment has optional pairs of its own.
export const addToOptional = (id: PairId) => ({ type: ADD_TO_OPTIONAL, id, env: selectEnv() });
export const removeFromOptional = (id: PairId) => ({ type: REMOVE_FROM_OPTIONAL, id, env: selectEnv() });
export const updateAddedOptional = (ids: PairId[]) => ({
  type: UPDATE_ADDED_OPTIONAL,
  ids,
  env: selectEnv(),
});
export const updateRemovedOptional = (ids: PairId[]) => ({
  type: UPDATE_REMOVED_OPTIONAL,
  ids,
  env: selectEnv(),
});

const selectFromPairs = <Value>(select: (state: ExchangePairState) => Value) =>
  newSelector(({ exchangePair }: RootState) => exchangePair, select);

export const selectAdded = selectFromPairs(({ addedOptional }) => addedOptional);
export const selectRemoved = selectFromPairs(({ removedOptional }) => removedOptional);
export const selectWatchlist = selectFromPairs(({ watchlist }) => watchlist);
export const selectExchangeRates = selectFromPairs(({ rates }) => rates);
