import type { UnknownAction } from 'redux';
import { chains } from '@/app/models/chains';
import type { NetworkRecord } from '@/app/models/types';
import type { AppStore } from '@/app/store/configureStore';
import { makeRootReducer } from '@/app/store/rootReducer';
import type { RootState } from '@/app/store/state';
import { storeAccessor } from '@/app/store/storeAccessor';

/** A store of all slices that keeps nothing. */
export function startStore(networks: NetworkRecord[] = []): AppStore {
  const reduce = makeRootReducer();
  const listeners = new Set<() => void>();
  let state = reduce(undefined, { type: 'START' }) as RootState;

  const dispatch = (action: UnknownAction | ((run: unknown) => unknown)) => {
    if (typeof action === 'function') return action(dispatch);
    state = reduce(state, action) as RootState;
    for (const listener of listeners) listener();
    return action;
  };
  const subscribe = (listener: () => void) => {
    listeners.add(listener);
    return () => listeners.delete(listener);
  };
  const store = { getState: () => state, dispatch, subscribe } as unknown as AppStore;

  Object.assign(storeAccessor, { getState: store.getState, dispatch: store.dispatch });
  for (const chain of chains) dispatch({ type: 'CREATE_CHAIN', payload: chain });
  dispatch({ type: 'UPSERT_NETWORKS', payload: networks });
  return store;
}
