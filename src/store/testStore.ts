import type { UnknownAction } from 'redux';
import type { AppStore } from '@/store/configureStore';
import { type LocalDataRecord, syncDBToReduce } from '@/store/localData/localData';
import type { RootState } from '@/store/state';
import { storeAccessor } from '@/store/storeAccessor';

/** Makes a store that keeps nothing the app's own; answers it with the list of the actions that reach it. */
export function bindTestStore(
  initialState: RootState,
  reduce: (state: RootState, action: UnknownAction) => RootState,
): { store: AppStore; actions: UnknownAction[] } {
  const actions: UnknownAction[] = [];
  const listeners = new Set<() => void>();
  let state = initialState;

  const dispatch = (action: UnknownAction | ((run: unknown) => unknown)) => {
    if (typeof action === 'function') return action(dispatch);
    actions.push(action);
    state = reduce(state, action);
    for (const listener of listeners) listener();
    return action;
  };
  const subscribe = (listener: () => void) => {
    listeners.add(listener);
    return () => listeners.delete(listener);
  };
  const store = { getState: () => state, dispatch, subscribe } as unknown as AppStore;
  Object.assign(storeAccessor, { getState: store.getState, dispatch: store.dispatch });
  return { store, actions };
}

/** What the store shows under the key from then on; the database is left alone. */
export const showLocalData = <Value>({ key }: LocalDataRecord<Value>, value: Value): void =>
  void storeAccessor.dispatch(syncDBToReduce(key, value));
