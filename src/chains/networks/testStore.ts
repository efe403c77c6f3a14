import type { UnknownAction } from 'redux';
import { initialNetworkState, networkReducer } from '@/app/store/slices/network';
import type { NetworkState, RootState, StoreDispatch } from '@/app/store/state';
import { storeAccessor } from '@/app/store/storeAccessor';

/** A store of the `network` slice alone; answers the list of the actions that reach it. */
export function startNetworkStore(network: Partial<NetworkState>): UnknownAction[] {
  const actions: UnknownAction[] = [];
  let state = { db: {}, localData: {}, network: { ...initialNetworkState, ...network } } as RootState;
  const dispatch = (action: UnknownAction | ((run: unknown) => unknown)) => {
    if (typeof action === 'function') return action(dispatch);
    actions.push(action);
    state = { ...state, network: networkReducer(state.network, action) };
    return action;
  };
  Object.assign(storeAccessor, { getState: () => state, dispatch: dispatch as StoreDispatch });
  return actions;
}
