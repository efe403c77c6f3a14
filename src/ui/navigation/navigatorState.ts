import type { NavigationState, PartialState, Route } from '@react-navigation/native';

type AnyState = NavigationState | PartialState<NavigationState>;

/** A navigator that has been mounted; those still to mount hold a partial state. */
const isMounted = (state: AnyState | undefined): state is NavigationState => state?.stale === false;

const stateOf = (route: Route<string> | undefined) => (route as { state?: AnyState } | undefined)?.state;

/** The navigators that hold the focused screen, from the innermost to the root. */
export function listFocusedNavigators(root: NavigationState): NavigationState[] {
  const navigators: NavigationState[] = [];
  let state: AnyState | undefined = root;
  while (isMounted(state)) {
    navigators.unshift(state);
    state = stateOf(state.routes[state.index]);
  }
  return navigators;
}

/** A navigator and all below it, those of the routes on top first. */
function listNavigators(state: AnyState | undefined): NavigationState[] {
  if (!isMounted(state)) return [];
  return [state, ...[...state.routes].reverse().flatMap((route) => listNavigators(stateOf(route)))];
}

/** The navigators in the order in which they may answer a call: around the focused screen, then the others. */
export const listReachableNavigators = (root: NavigationState): NavigationState[] => [
  ...new Set([...listFocusedNavigators(root), ...listNavigators(root)]),
];
