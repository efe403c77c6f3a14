import type { RootState, StoreDispatch } from '@/store/state';

export interface StoreAccessor {
  /** The last finished state, also while a reducer runs; nothing before the store exists. */
  getState: () => RootState;
  dispatch: StoreDispatch;
  /** Writes now what has changed; resolves when it is stored and rejects when the device refuses it. */
  flush: () => Promise<void>;
  /** Removes every stored slice. */
  cleanStore: () => Promise<void>;
  /** Empties the database and returns every slice to its initial value. */
  reset: () => Promise<void>;
}

const nothing = (): unknown => undefined;

/** The one handle on the store for code outside screens; `configureStore` binds it. */
export const storeAccessor: StoreAccessor = {
  getState: nothing as StoreAccessor['getState'],
  dispatch: nothing as StoreDispatch,
  flush: async () => {},
  cleanStore: async () => {},
  reset: async () => {},
};

export const dispatch = ((action: Parameters<StoreDispatch>[0]) =>
  storeAccessor.dispatch(action)) as StoreDispatch;
