import type { SyncedLocalState } from '@/store/localData/localData';
import { newSelector } from '@/store/selectors';
import type { RootState } from '@/store/state';

/** The selector of a mirrored value, whose state is named inside a function: its module may still be loading. */
export const selectValue = <Value>(getState: () => SyncedLocalState<Value>) =>
  newSelector(
    (state: RootState) => getState().get(state),
    (value) => value,
  );
