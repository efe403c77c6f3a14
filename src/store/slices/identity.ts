/*
 * Holds a single identity that is created whole, patched field by field and reset to blank values
 * on removal.
 */
import { makeReducer, type Payload } from '@/store/slices/makeReducer';
import type { IdentityState } from '@/store/state';

const initialState: IdentityState = {
  identifier: '',
  ipfsId: '',
  name: '',
  email: '',
  isBackup: false,
  quizPassed: false,
  enableDK: false,
};

export const identityReducer = makeReducer(initialState, {
  // Nothing of the previous identity or the defaults is merged in, so the payload must be
  // complete.
  CREATE_IDENTITY: (_state, { payload }: Payload<IdentityState>) => payload,
  UPDATE_IDENTITY: (state, { payload }: Payload<Partial<IdentityState>>) => ({ ...state, ...payload }),
  REMOVE_IDENTITY: () => initialState,
});
