/*
 * Keeps a watchlist, exchange rates and, per environment, the pairs a user has added to or removed
 * from the optional ones. Adding and removing optional pairs are the same move in opposite
 * directions, so both go through movePair. The UPDATE actions replace their list or rates whole,
 * and those for optional pairs touch one environment and leave the opposite list alone.
 */
import { makeReducer, type Payload } from '@/store/slices/makeReducer';
import type { ExchangePairState } from '@/store/state';

type Environment = keyof ExchangePairState['addedOptional'];
type PairId = ExchangePairState['watchlist'][number];
type OptionalList = 'addedOptional' | 'removedOptional';

interface OptionalPair {
  env: Environment;
  id: PairId;
}

interface OptionalPairs {
  env: Environment;
  ids: PairId[];
}

/**
 * Called once per list so that added and removed pairs start with arrays of their own.
 */
const noPairs = () => ({ DEVELOPMENT: [], STAGING: [], PRODUCTION: [] });

const getInitialState = (): ExchangePairState => ({
  addedOptional: noPairs(),
  removedOptional: noPairs(),
  watchlist: [],
  rates: {},
});

/**
 * For example, with 3 and 7 removed and 5 added, adding 7 leaves 3 removed and 5, 7 added. The two
 * list names must differ, since the second computed key would otherwise overwrite the first.
 */
const movePair = (
  state: ExchangePairState,
  { env, id }: OptionalPair,
  from: OptionalList,
  to: OptionalList,
): ExchangePairState => {
  // An environment without a stored list counts as empty, and the move then creates it.
  const source = state[from][env] ?? [];
  const target = state[to][env] ?? [];
  // Removal compares ids as numbers, so the string "7" also takes out 7.
  return {
    ...state,
    [from]: { ...state[from], [env]: source.filter((pairId) => Number(pairId) !== Number(id)) },
    [to]: { ...state[to], [env]: target.includes(id) ? target : [...target, id] },
  };
};

export const exchangePairReducer = makeReducer<ExchangePairState>(getInitialState, {
  ADD_TO_WATCHLIST: (state, { payload }: Payload<{ pairId: PairId }>) => ({
    ...state,
    watchlist: [...state.watchlist, payload.pairId],
  }),
  REMOVE_FROM_WATCHLIST: (state, { payload }: Payload<{ pairId: PairId }>) => ({
    ...state,
    watchlist: state.watchlist.filter((pairId) => pairId !== payload.pairId),
  }),
  UPDATE_WATCHLIST: (state, { payload }: Payload<{ list: PairId[] }>) => ({
    ...state,
    watchlist: payload.list,
  }),
  UPDATE_EXCHANGE_RATE: (state, { payload }: Payload<{ rates: Record<string, unknown> }>) => ({
    ...state,
    rates: payload.rates,
  }),

  ADD_TO_OPTIONAL: (state, pair: OptionalPair) => movePair(state, pair, 'removedOptional', 'addedOptional'),
  REMOVE_FROM_OPTIONAL: (state, pair: OptionalPair) =>
    movePair(state, pair, 'addedOptional', 'removedOptional'),
  UPDATE_ADDED_OPTIONAL: (state, { env, ids }: OptionalPairs) => ({
    ...state,
    addedOptional: { ...state.addedOptional, [env]: ids },
  }),
  UPDATE_REMOVED_OPTIONAL: (state, { env, ids }: OptionalPairs) => ({
    ...state,
    removedOptional: { ...state.removedOptional, [env]: ids },
  }),
});
