/*
 * Builds a store by running the root reducer once on undefined state, then fills it through
 * actions: first one for each of `chains`, then one with all the given networks.
 */
import type { AppStore } from '@/store/configureStore';
import { chains } from '@/store/models/chains';
import type { NetworkRecord } from '@/store/models/types';
import { makeRootReducer } from '@/store/rootReducer';
import { bindTestStore } from '@/store/testStore';

/** A store of all slices that keeps nothing. */
export function startStore(networks: NetworkRecord[] = []): AppStore {
  const reduce = makeRootReducer();
  const { store } = bindTestStore(reduce(undefined, { type: 'START' }), reduce);
  for (const chain of chains) store.dispatch({ type: 'CREATE_CHAIN', payload: chain });
  store.dispatch({ type: 'UPSERT_NETWORKS', payload: networks });
  return store;
}
