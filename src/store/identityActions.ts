/*
 * Defines the identity actions and the event for a removed identity; `removeIdentity` only builds
 * an action and does not emit that event.
 */
import type { IdentityRecord } from '@/store/models/types';

/**
 * Makes the event known to the typed bus, with no arguments. The key must equal the text of
 * `IDENTITY_REMOVED_EVENT`.
 */
declare module '@/base/eventBus' {
  interface AppEvents {
    'identity/removed': [];
  }
}

/** The app is as fresh as after its installation. */
export const IDENTITY_REMOVED_EVENT = 'identity/removed';

export const CREATE_IDENTITY = 'CREATE_IDENTITY';
export const UPDATE_IDENTITY = 'UPDATE_IDENTITY';
export const REMOVE_IDENTITY = 'REMOVE_IDENTITY';

export const createIdentity = (payload: IdentityRecord) => ({ type: CREATE_IDENTITY, payload });
export const updateIdentity = (payload: Partial<IdentityRecord>) => ({ type: UPDATE_IDENTITY, payload });
export const removeIdentity = () => ({ type: REMOVE_IDENTITY });
