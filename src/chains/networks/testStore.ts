import type { UnknownAction } from 'redux';
import { initialNetworkState, networkReducer } from '@/store/slices/network';
import type { NetworkState, RootState } from '@/store/state';
import { bindTestStore } from '@/store/testStore';

/** A store of the `network` slice alone; answers the list of the actions that reach it. */
export function startNetworkStore(fields: Partial<NetworkState>): UnknownAction[] {
  const network = { ...initialNetworkState, ...fields };
  const { actions } = bindTestStore({ db: {}, localData: {}, network } as RootState, (state, action) => ({
    ...state,
    network: networkReducer(state.network, action),
  }));
  return actions;
}
