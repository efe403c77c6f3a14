import { chains } from '@/app/models/chains';
import type { NetworkRecord } from '@/app/models/types';
import type { AppStore } from '@/app/store/configureStore';
import { makeRootReducer } from '@/app/store/rootReducer';
import { bindTestStore } from '@/app/store/testStore';

/** A store of all slices that keeps nothing. */
export function startStore(networks: NetworkRecord[] = []): AppStore {
  const reduce = makeRootReducer();
  const { store } = bindTestStore(reduce(undefined, { type: 'START' }), reduce);
  for (const chain of chains) store.dispatch({ type: 'CREATE_CHAIN', payload: chain });
  store.dispatch({ type: 'UPSERT_NETWORKS', payload: networks });
  return store;
}
