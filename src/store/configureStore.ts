import {
  applyMiddleware,
  compose,
  createStore,
  type Reducer,
  type Store,
  type StoreEnhancer,
  type UnknownAction,
} from 'redux';
import { thunk } from 'redux-thunk';
import { takeRequestedWork } from '@/store/afterReducer';
import { openRealm, tryRealm } from '@/store/database/realm';
import { getLocalData } from '@/store/localData/localData';
import { chains } from '@/store/models/chains';
import { getAndCreateNetworks, getNetworksDb } from '@/store/networks/networkStore';
import { orm } from '@/store/orm';
import { mendRecord } from '@/store/persistence/mendStored';
import { makePersistence, removeStoredSlices } from '@/store/persistence/persistence';
import { makeRootReducer } from '@/store/rootReducer';
import { initialNetworkState } from '@/store/slices/network';
import type { RootState, StoreDispatch } from '@/store/state';
import { storeAccessor } from '@/store/storeAccessor';

export type AppStore = Omit<Store<RootState, UnknownAction>, 'dispatch'> & { dispatch: StoreDispatch };

const RESET = 'RESET';
const RESTORE = 'RESTORE';

type Slices = Partial<Record<keyof RootState, object>>;
type RootReducer = Reducer<RootState, UnknownAction, Partial<RootState>>;

/** Stored slices overlay the state one level deep: fields they lack keep their values. */
const restoreSlices = (state: Partial<RootState> | undefined, slices: Slices) => ({
  ...state,
  ...Object.fromEntries(
    Object.entries(slices).map(([name, slice]) => {
      const initial = state?.[name as keyof RootState] ?? {};
      // The tables have been checked row by row.
      return [name, { ...initial, ...(name === 'db' ? slice : mendRecord(slice, initial)) }];
    }),
  ),
});

/** Handles the actions that replace the state from outside the slices. */
const withStateActions =
  (reducer: RootReducer): RootReducer =>
  (state, action) => {
    if (action.type === RESET) return reducer(action.state as Partial<RootState>, action);
    if (action.type === RESTORE) return reducer(restoreSlices(state, action.slices as Slices), action);
    return reducer(state, action);
  };

/**
 * Lets reducers read the store: `getState` answers the last finished state while one runs. Work that a
 * reducer has asked for starts right after it.
 */
const createReadableStore = (reducer: RootReducer, initialState: Partial<RootState>) => {
  let finished: { state: RootState } | null = null;

  const readable: StoreEnhancer = (next) => (inner, preloadedState) => {
    const store = next(inner, preloadedState);
    return {
      ...store,
      getState: () => (finished?.state ?? store.getState()) as ReturnType<typeof store.getState>,
      dispatch: (action) => {
        try {
          return store.dispatch(action);
        } finally {
          for (const work of takeRequestedWork()) work();
        }
      },
    };
  };

  const guarded: RootReducer = (state, action) => {
    finished = { state: state as RootState };
    try {
      return reducer(state, action);
    } catch (error) {
      takeRequestedWork();
      throw error;
    } finally {
      finished = null;
    }
  };

  return createStore(guarded, initialState, compose(applyMiddleware(thunk), readable) as StoreEnhancer);
};

/** What the state takes from the database; built-in networks are written to it first when it has none. */
export async function loadInitialState(
  registry: typeof orm,
): Promise<Pick<RootState, 'db' | 'network' | 'localData'>> {
  const db = registry.getEmptyState();
  const { Chain } = registry.mutableSession(db);
  for (const chain of chains) Chain.create(chain);

  // A table that could not be read now would count as empty, and what it holds be overwritten.
  await openRealm();
  const stored = getNetworksDb();
  const networks = stored.length > 0 ? stored : await getAndCreateNetworks();
  const [, localData] = getLocalData();
  return { db, network: { ...initialNetworkState, networks }, localData: localData ?? {} };
}

/**
 * Builds the store and binds `storeAccessor` to it. `onRestored` is called once the persisted slices have
 * been restored, or with the error that kept them from it: then nothing is ever written.
 */
export async function configureStore(
  onRestored: (error: unknown, store?: AppStore) => void,
): Promise<AppStore> {
  const initialState = await loadInitialState(orm);
  const store = createReadableStore(withStateActions(makeRootReducer()), initialState);
  const persistence = makePersistence(store);

  Object.assign(storeAccessor, {
    getState: store.getState,
    dispatch: store.dispatch,
    flush: persistence.flush,
    cleanStore: removeStoredSlices,
    reset: () =>
      persistence.startAnew(async () => {
        tryRealm((realm) => realm.write(() => realm.deleteAll()));
        store.dispatch({ type: RESET, state: await loadInitialState(orm) });
      }),
  });

  // The callback runs outside the promise, so that what it throws reaches the global exception handler.
  const settle = (error?: unknown, restored?: AppStore) => queueMicrotask(() => onRestored(error, restored));
  persistence
    .restore((slices) => store.dispatch({ type: RESTORE, slices }))
    .then(
      () => settle(undefined, store),
      (error) => settle(error),
    );
  return store;
}
