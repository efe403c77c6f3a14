import type { NavigationAction, ParamListBase, Router, StackNavigationState } from '@react-navigation/native';
import type { LockMark } from '@/ui/navigation/NavigationService';

type State = StackNavigationState<ParamListBase>;

const topRoute = ({ routes, index }: Pick<State, 'routes'> & { index?: number }) =>
  routes[index ?? routes.length - 1];

const isLocked = (state: State) => topRoute(state)?.name === 'ScreenLockStack';

/**
 * Holds the lock in place against screens below it that navigate by themselves: as long as the lock is on
 * top of the root stack, only calls of `lockNavigation` change what is on top.
 */
export const guardLock = <Action extends NavigationAction>(
  original: Router<State, Action>,
): Partial<Router<State, Action>> => ({
  getStateForAction(state, action, options) {
    const next = original.getStateForAction(state, action, options);
    const isRefused =
      next !== null &&
      isLocked(state) &&
      !(action as LockMark).isOfLock &&
      topRoute(next as State)?.key !== topRoute(state)?.key;
    return isRefused ? state : next;
  },
  getStateForRouteFocus: (state, key) =>
    isLocked(state) ? state : original.getStateForRouteFocus(state, key),
});
