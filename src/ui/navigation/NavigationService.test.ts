import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { NavigationService } from './NavigationService';

const routeNames = ['About', 'Setting', 'DoorGesture'];
const dispatched: string[] = [];
let currentName = 'About';
let start = 0;

const container = {
  dispatch: (action: unknown) => {
    const { type, payload } = action as { type: string; payload?: { name?: string } };
    dispatched.push(`${type} ${payload?.name ?? ''}`.trim());
  },
  canGoBack: () => true,
  getCurrentRoute: () => ({ key: currentName, name: currentName }),
  getRootState: () => ({
    stale: false as const,
    type: 'stack',
    key: 'root',
    index: 0,
    routeNames,
    routes: [{ key: currentName, name: currentName }],
  }),
};

beforeEach(() => {
  start += 1000;
  vi.useFakeTimers({ now: start });
  dispatched.length = 0;
  currentName = 'About';
  NavigationService.setTopLevelNavigator(container);
});
afterEach(() => {
  NavigationService.setTopLevelNavigator(null);
  vi.useRealTimers();
});

it.each([
  ['navigate', 'navigateWithoutThrottle'],
  ['push', 'pushWithoutThrottle'],
  ['replace', 'replaceWithoutThrottle'],
] as const)('%s drops what follows within half a second, %s never does', (name, withoutThrottle) => {
  const type = name.toUpperCase();
  NavigationService[name]({ screen: 'About' });
  vi.advanceTimersByTime(499);
  NavigationService[name]({ screen: 'Setting' });
  NavigationService[withoutThrottle]({ screen: 'Setting' });
  vi.advanceTimersByTime(1);
  NavigationService[name]({ screen: 'About' });
  expect(dispatched).toEqual([`${type} About`, `${type} Setting`, `${type} About`]);
});

it('throttles each operation on its own', () => {
  for (const name of ['navigate', 'push', 'replace'] as const) NavigationService[name]({ screen: 'About' });
  expect(dispatched).toEqual(['NAVIGATE About', 'PUSH About', 'REPLACE About']);
});

it('does nothing before the navigator is there, nor counts it', () => {
  NavigationService.setTopLevelNavigator(null);
  NavigationService.navigate({ screen: 'About' });
  NavigationService.back();
  expect([NavigationService.getCurrentScreenName(), NavigationService.isLockScreen()]).toEqual([null, false]);
  NavigationService.setTopLevelNavigator(container);
  NavigationService.navigate({ screen: 'Setting' });
  expect(dispatched).toEqual(['NAVIGATE Setting']);
});

it('runs delayed tasks in order, with those that they add, and keeps what lies behind a failure', () => {
  const ran: number[] = [];
  const add = (id: number) => NavigationService.addDelayTask(() => void ran.push(id));
  add(1);
  NavigationService.addDelayTask(() => add(3));
  add(2);
  NavigationService.execDelayTask();
  expect(ran).toEqual([1, 2, 3]);

  NavigationService.addDelayTask(() => {
    throw new Error('no');
  });
  add(4);
  expect(() => NavigationService.execDelayTask()).toThrow('no');
  expect(ran).toEqual([1, 2, 3]);
  NavigationService.execDelayTask();
  expect(ran).toEqual([1, 2, 3, 4]);
});

it('stops the queue when one of its tasks meets the lock', () => {
  NavigationService.addDelayTask(() => {
    currentName = 'DoorGesture';
  });
  NavigationService.addDelayTask(NavigationService.back);
  NavigationService.execDelayTask();
  expect(dispatched).toEqual([]);
  currentName = 'About';
  NavigationService.execDelayTask();
  expect(dispatched).toEqual(['GO_BACK']);
});
