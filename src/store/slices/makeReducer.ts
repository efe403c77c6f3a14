import type { UnknownAction } from 'redux';

export interface Payload<Value> {
  payload: Value;
}

/**
 * Makes the reducer of a slice of one handler per action type; other actions leave the slice as it is.
 * The initial value may be a function, called whenever the slice starts anew.
 */
export const makeReducer =
  <State extends object>(
    initialState: State | (() => State),
    handlers: Record<string, (state: State, action: never) => State>,
  ) =>
  (current: State | undefined, action: UnknownAction): State => {
    const state = current ?? (typeof initialState === 'function' ? initialState() : initialState);
    const handle = Object.hasOwn(handlers, action.type) ? handlers[action.type] : undefined;
    return handle ? handle(state, action as never) : state;
  };
