import type {
  CommonNavigationAction,
  NavigationContainerRef,
  NavigationState,
  ParamListBase,
  StackActionType,
} from '@react-navigation/native';
import { listFocusedNavigators, listReachableNavigators } from './navigatorState';
import type { NavTarget, PushTarget, RouteTarget } from './navTarget';

type Container = Pick<
  NavigationContainerRef<ParamListBase>,
  'dispatch' | 'canGoBack' | 'getRootState' | 'getCurrentRoute'
>;

/** The root component of the app. */
interface AppInstance {
  setState: (state: { restarting: boolean }, onRendered?: () => void) => void;
}

type Task = () => void;
type Action = CommonNavigationAction | StackActionType;

/** The root navigator lets only actions with this mark take the lock away or cover it. */
export interface LockMark {
  isOfLock?: boolean;
}

const THROTTLE_MS = 500;
const DELAY_MS = 100;
// The name of the lock's stack is the current one until its first screen is there.
const LOCK_SCREEN = /DoorTouchID|DoorGesture|DoorPassword|ScreenLockStack/i;

let container: Container | null = null;
let appInstance: AppInstance | null = null;
let restartedWhileLocked = false;
const delayedTasks: Task[] = [];

const getCurrentScreenName = (): string | null => container?.getCurrentRoute()?.name ?? null;

const isLockScreen = (): boolean => LOCK_SCREEN.test(getCurrentScreenName() ?? '');

const addDelayTask = (task: Task): void => {
  delayedTasks.push(task);
};

/** Runs the queue; a lock screen that one of the tasks meets keeps the others waiting. */
function execDelayTask(): void {
  while (delayedTasks.length > 0 && !isLockScreen()) delayedTasks.shift()?.();
}

/** Called whenever a screen has gained the focus. */
const execDelayTaskSoon = (): void => {
  setTimeout(execDelayTask, DELAY_MS);
};

const canOpen = (name: string, type?: string) => (navigator: NavigationState) =>
  navigator.routeNames.includes(name) && (!type || navigator.type === type);

function makeOperations(mark: LockMark) {
  const dispatch = (action: Action) => container?.dispatch({ ...action, ...mark });
  const getRoot = () => container?.getRootState();

  function findStack(name: string) {
    const root = getRoot();
    return root && listReachableNavigators(root).find(canOpen(name, 'stack'));
  }

  function navigate({ screen, childScreen, passProps }: NavTarget): void {
    const root = getRoot();
    const navigator = root && listReachableNavigators(root).find(canOpen(screen));
    if (!navigator) return;
    const params = childScreen ? { screen: childScreen, params: passProps, pop: true } : passProps;
    dispatch({
      type: 'NAVIGATE',
      // Returns to an open route; without parameters it keeps those it has.
      payload: { name: screen, params, pop: true, merge: params === undefined },
      target: navigator.key,
    });
  }

  function push({ screen, passProps }: PushTarget): void {
    const stack = findStack(screen);
    if (stack) dispatch({ type: 'PUSH', payload: { name: screen, params: passProps }, target: stack.key });
  }

  function replace({ screen, passProps }: RouteTarget): void {
    const stack = findStack(screen);
    if (stack) dispatch({ type: 'REPLACE', payload: { name: screen, params: passProps }, target: stack.key });
  }

  function back(): void {
    if (container?.canGoBack()) dispatch({ type: 'GO_BACK' });
  }

  function pop(count?: number): void {
    if (!count) back();
    else if (container?.canGoBack()) dispatch({ type: 'POP', payload: { count } });
  }

  function popToTop(): void {
    const root = getRoot();
    const stack = root && listFocusedNavigators(root).find(({ type }) => type === 'stack');
    if (stack && stack.index > 0) dispatch({ type: 'POP_TO_TOP', target: stack.key });
  }

  function popStack(): void {
    popToTop();
    back();
  }

  function setParams(params: object, routeKey: string): void {
    const root = getRoot();
    const navigator =
      root && listReachableNavigators(root).find(({ routes }) => routes.some(({ key }) => key === routeKey));
    if (!navigator) return;
    dispatch({ type: 'SET_PARAMS', payload: { params }, target: navigator.key, source: routeKey });
  }

  return { navigate, push, replace, back, pop, popToTop, popStack, setParams };
}

/** Runs a call at once, or after the user has unlocked the app. */
const whenUnlocked =
  <Args extends unknown[]>(operation: (...args: Args) => void) =>
  (...args: Args): void => {
    if (isLockScreen()) addDelayTask(() => operation(...args));
    else operation(...args);
  };

/** Drops a call that comes less than half a second after one that ran. Calls that wait for the unlock don't count. */
function throttled<Args extends unknown[]>(operation: (...args: Args) => void) {
  const waiting = whenUnlocked(operation);
  let lastRun = Number.NEGATIVE_INFINITY;
  return (...args: Args): void => {
    if (!container) return;
    if (!isLockScreen()) {
      const elapsed = Date.now() - lastRun;
      // A clock that was set back must not block the call.
      if (elapsed >= 0 && elapsed < THROTTLE_MS) return;
      lastRun = Date.now();
    }
    waiting(...args);
  };
}

const operations = makeOperations({});

/** Mounts the whole tree anew; the lock, if it shows, comes back with it. */
function restartApp(): void {
  const instance = appInstance;
  if (!instance) return;
  restartedWhileLocked = isLockScreen();
  instance.setState({ restarting: true }, () => instance.setState({ restarting: false }));
}

/**
 * Moves between the screens for all code that holds no navigator. While a lock screen shows, every call of
 * this object that navigates waits until the app is unlocked; the lock screens use `lockNavigation`.
 */
export const NavigationService = {
  navigate: throttled(operations.navigate),
  push: throttled(operations.push),
  replace: throttled(operations.replace),
  navigateWithoutThrottle: whenUnlocked(operations.navigate),
  pushWithoutThrottle: whenUnlocked(operations.push),
  replaceWithoutThrottle: whenUnlocked(operations.replace),
  back: whenUnlocked(operations.back),
  pop: whenUnlocked(operations.pop),
  popToTop: whenUnlocked(operations.popToTop),
  popStack: whenUnlocked(operations.popStack),
  setParams: whenUnlocked(operations.setParams),

  setTopLevelNavigator: (navigator: Container | null | undefined): void => {
    container = navigator ?? null;
  },
  setAppInstance: (instance: AppInstance): void => {
    appInstance = instance;
  },
  restartApp,
  hasRestartedWhileLocked: (): boolean => restartedWhileLocked,

  getCurrentScreenName,
  isLockScreen,
  addDelayTask,
  execDelayTask,
  execDelayTaskSoon,
};

const lockOperations = makeOperations({ isOfLock: true });

const whileLocked =
  <Args extends unknown[]>(operation: (...args: Args) => void) =>
  (...args: Args): void => {
    if (isLockScreen()) operation(...args);
  };

/**
 * The navigation of the lock screens themselves, and of nothing else: it moves inside the lock stack and
 * leaves it after a successful unlock. Once the lock is gone its calls do nothing, so a second success can't
 * close the screen below.
 */
export const lockNavigation = {
  navigate: whileLocked(lockOperations.navigate),
  push: whileLocked(lockOperations.push),
  replace: whileLocked(lockOperations.replace),
  back: whileLocked(lockOperations.back),
  pop: whileLocked(lockOperations.pop),
  popToTop: whileLocked(lockOperations.popToTop),
  popStack: whileLocked(lockOperations.popStack),
};

export default NavigationService;
