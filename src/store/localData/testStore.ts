import type { UnknownAction } from 'redux';
import { localDataReducer } from '@/store/slices/localData';
import type { RootState } from '@/store/state';
import { bindTestStore } from '@/store/testStore';

/** A store of the `localData` slice alone; answers the list of the actions that reach it. */
export function startLocalDataStore(): UnknownAction[] {
  const { actions } = bindTestStore({ db: {}, localData: {} } as RootState, (state, action) => ({
    ...state,
    localData: localDataReducer(state.localData, action),
  }));
  return actions;
}
