import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { eventBus } from '@/base/eventBus';
import { STORAGE_REFUSED_EVENT } from '@/store/persistence/sliceWriter';
import * as lifecycle from './lifecycle';

const app = vi.hoisted(() => ({
  hasTouchID: false,
  gesture: '',
  screen: 'AssetsTab',
  isLocked: false,
  done: [] as unknown[],
  connectivity: { isConnected: true as boolean | null, type: 'wifi', details: null },
}));

vi.mock('@/store/deviceSelectors', () => ({
  selectEnabledTouchID: () => app.hasTouchID,
  selectGesturePassword: () => app.gesture,
}));
vi.mock('@/store/localData/globalSetters', () => ({
  updateIsOffline: (isOffline: boolean) => app.done.push(isOffline ? 'offline' : 'online'),
  updateNetInfoState: () => {},
}));
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: {
    isLockScreen: () => app.isLocked,
    getCurrentScreenName: () => app.screen,
    navigateWithoutThrottle: (target: object) => app.done.push(target),
  },
}));
vi.mock('@/base/errorReporter', () => ({ ErrorReporter: { doNothing: () => {} } }));
vi.mock('@/ui/dialog/showAlert', () => ({
  showAlert: (_title: string, message: string) => app.done.push(message),
}));
vi.mock('@/platform/backButton', () => ({ addBackListener: () => {} }));
vi.mock('@/platform/connectivity', () => ({
  fetchConnectivity: () => new Promise(() => {}),
  onConnectivityChange: () => {},
}));
vi.mock('@/platform/shortToast', () => ({ showShortToast: () => app.done.push('toast') }));
vi.mock('@/services/push/push', () => ({ firebaseMessage: { resetBadge: () => app.done.push('badge') } }));

const lockWith = (childScreen: string) => ({
  screen: 'ScreenLockStack',
  childScreen,
  passProps: { isCover: true },
});

beforeEach(() => {
  vi.useFakeTimers();
  lifecycle.onAppStateChange('active');
  Object.assign(app, { hasTouchID: false, gesture: '', screen: 'AssetsTab', isLocked: false, done: [] });
  eventBus.on('AppState/FromBackgroundToActive', () => app.done.push('returned'));
});
afterEach(() => {
  eventBus.removeAllListeners();
  vi.useRealTimers();
});

it.each([
  ['61 s away with a gesture', 61, { gesture: 'stored' }, [lockWith('DoorGesture'), 'returned', 'badge']],
  [
    'with both locks',
    61,
    { gesture: 'stored', hasTouchID: true },
    [lockWith('DoorTouchID'), 'returned', 'badge'],
  ],
  ['59 s away', 59, { gesture: 'stored' }, ['returned', 'badge']],
  ['with the clock set back', -10, { gesture: 'stored' }, [lockWith('DoorGesture'), 'returned', 'badge']],
  ['without a lock', 61, {}, ['returned', 'badge']],
  ['with the lock still showing', 61, { gesture: 'stored', isLocked: true }, ['returned', 'badge']],
])('locks after a minute in the background: %s', (_, seconds, settings, done) => {
  Object.assign(app, settings);
  lifecycle.onAppStateChange('inactive');
  lifecycle.onAppStateChange('background');
  vi.setSystemTime(Date.now() + seconds * 1000);
  lifecycle.onAppStateChange('active');
  expect(app.done).toEqual(done);
});

it('takes an interruption for no return', () => {
  app.gesture = 'stored';
  lifecycle.onAppStateChange('inactive');
  vi.advanceTimersByTime(61000);
  lifecycle.onAppStateChange('active');
  expect(app.done).toEqual(['badge']);
});

it('asks before the back button leaves the app from one of its roots', () => {
  const press = () => lifecycle.onHardwareBackPress();
  expect([press(), press()]).toEqual([true, false]);
  vi.advanceTimersByTime(2000);
  expect(press()).toBe(true);
  vi.advanceTimersByTime(2000);
  app.screen = 'Setting';
  expect(press()).toBe(false);
  expect(app.done).toEqual(['toast', 'toast']);
});

it('tells of a change of the connection before the stored state changes', () => {
  eventBus.on(lifecycle.CONNECTIVITY_EVENT, (isConnected) => app.done.push(isConnected));
  for (const isConnected of [false, true, null])
    lifecycle.onNetinfoChange({ ...app.connectivity, isConnected });
  expect(app.done).toEqual([false, 'offline', true, 'online', null, 'online']);
});

it('tells the user when the device refuses to store changes', () => {
  lifecycle.init();
  app.done = [];
  eventBus.emit(STORAGE_REFUSED_EVENT);
  expect(app.done).toEqual(['changes_not_stored']);
});
