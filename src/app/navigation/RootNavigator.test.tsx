/*
 * Runs the real navigators with the real store and NavigationService, but swaps each lazily loaded
 * screen for a stub that prints its route name and parameters. Tests move through
 * NavigationService or lockNavigation, then check the current name, the printed text or the
 * analytics calls. The clock is fake, so work that waits on a timer runs only when a test advances
 * it. Before each test the recorded views, the store and the identity are set up afresh.
 */
import { act, render, screen } from '@testing-library/react';
import { Text } from 'react-native';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import { getReadableVersion } from '@/base/device';
import type { AppStore } from '@/store/configureStore';
import { UPDATE_GESTURE_PASSWORD, updateEnabledTouchID } from '@/store/deviceActions';
import { featureToggleDb } from '@/store/localData/configStates';
import { showLocalData } from '@/store/testStore';
import { Modal, OverlayContainer, Toast, ToastContainer } from '@/ui';
import { showPrompt } from '@/ui/dialog/showPrompt';
import { lockNavigation, NavigationService } from '@/ui/navigation/NavigationService';
import type { NavTarget } from '@/ui/navigation/navTarget';
import type { ScreenNavigation, ScreenProps } from '@/ui/navigation/withScreenComponent';
import { RootNavigator } from './RootNavigator';

/**
 * Vitest lifts mock factories above the imports, so what they use must be created in vi.hoisted.
 */
const app = vi.hoisted(() => ({
  views: [] as string[],
  navigations: {} as Record<string, ScreenNavigation>,
}));

const { TestScreen } = vi.hoisted(() => ({
  // Besides printing, the stub keeps its navigation object under the route name. Tests can thus
  // act as the screen itself would, bypassing NavigationService. Two open routes of one name share
  // an entry, and the one rendered last wins.
  TestScreen: ({ navigation, route }: ScreenProps) => {
    if (navigation && route) app.navigations[route.name] = navigation;
    return `${route?.name} ${JSON.stringify(route?.params ?? {})}`;
  },
}));
vi.mock('./lazyScreen', () => ({ lazyScreen: () => TestScreen }));
// trackScreenView has to return a promise because RootNavigator calls catch on its result.
vi.mock('@/services/analytics/analytics', () => ({
  track: () => {},
  trackScreenView: async (name: string) => void app.views.push(name),
}));

let store: AppStore;
const gestureLock = { type: UPDATE_GESTURE_PASSWORD, password: 'gesture' };

/**
 * A function rather than a constant, because store is replaced before each test.
 */
const tree = (isStartApp: boolean) => (
  <Provider store={store}>
    <RootNavigator isStartApp={isStartApp} />
  </Provider>
);
const start = (isStartApp = true) => render(tree(isStartApp));

/**
 * The name is that of the innermost screen: with SignFlow open in SignFlowModal it is SignFlow.
 */
const current = () => NavigationService.getCurrentScreenName();
const pass = (ms: number) => act(() => vi.advanceTimersByTime(ms));
// The test's screen takes any parameters.
const open = (name: string, passProps?: object) =>
  act(() => NavigationService.navigateWithoutThrottle({ screen: name, passProps } as NavTarget));
/**
 * The unthrottled call lets a test open several screens in a row without moving the fake clock.
 */
const openIn = (stack: string, name: string) =>
  act(() => NavigationService.navigateWithoutThrottle({ screen: stack, childScreen: name } as NavTarget));
/**
 * Lays the lock over the running app as a new route, unlike the tests in which the tree itself
 * starts on it.
 */
const lock = () =>
  act(() =>
    NavigationService.navigateWithoutThrottle({
      screen: 'ScreenLockStack',
      childScreen: 'DoorGesture',
      passProps: { isCover: true },
    }),
  );

beforeEach(() => {
  vi.useFakeTimers();
  // Assigning into the object keeps its identity, since the mocks hold a reference to this very
  // object.
  Object.assign(app, { views: [], navigations: {} });
  store = startStore();
  // Without an identifier every test would begin on IdentityLanding, outside the main stack.
  store.dispatch({ type: 'UPDATE_IDENTITY', payload: { identifier: 'me' } });
});
afterEach(() => vi.useRealTimers());

describe('the first screen', () => {
  // Each row gives title, identifier, lock setting, isStartApp and expected screen. In the last
  // row a lock is set but isStartApp is false and nothing was locked before, so the app opens on
  // its tabs.
  it.each([
    ['without an identity, even with a lock', '', gestureLock, true, 'IdentityLanding'],
    ['with a lock', 'me', updateEnabledTouchID(true), true, 'DoorTouchID'],
    ['without a lock', 'me', updateEnabledTouchID(false), true, 'AssetsTab'],
    ['after a restart, even with a lock', 'me', gestureLock, false, 'AssetsTab'],
  ])('%s', async (_, identifier, lockSetting, isStartApp, name) => {
    // This replaces the identity from beforeEach; the empty identifier of the first row counts as
    // none.
    store.dispatch({ type: 'UPDATE_IDENTITY', payload: { identifier } });
    store.dispatch(lockSetting);
    start(isStartApp);
    expect(current()).toBe(name);
  });
});

describe('navigation', () => {
  it('returns to an open route, keeping its parameters unless it gets others', () => {
    start();
    open('WalletDetail', { id: 1 });
    open('Setting');
    // Opening WalletDetail again goes back to the open route instead of adding a second one. It
    // has no new parameters, so id stays 1.
    open('WalletDetail');
    expect(current()).toBe('WalletDetail');
    expect(screen.getByText('WalletDetail {"id":1}')).toBeTruthy();
    open('WalletDetail', { id: 2 });
    expect(screen.getByText('WalletDetail {"id":2}')).toBeTruthy();
    // One step back reaches the tabs, which proves that neither Setting nor a second WalletDetail
    // was left in the stack.
    act(() => NavigationService.back());
    expect(current()).toBe('AssetsTab');
  });

  it('shows no name of a route in the header of a screen without title', () => {
    start();
    open('WalletDetail');
    openIn('SignFlowModal', 'WalletManage');
    expect(current()).toBe('WalletManage');
    expect(screen.queryByText('WalletDetail')).toBeNull();
    expect(screen.queryByText('WalletManage')).toBeNull();
  });

  it('pushes, replaces and takes away routes', () => {
    start();
    for (const url of ['a', 'b', 'c']) {
      // A push adds a route even if one of that name is open, so three DappView routes now lie
      // above the tabs.
      act(() => NavigationService.pushWithoutThrottle({ screen: 'DappView', passProps: { url } }));
    }
    // Taking two away removes c and b and leaves a.
    act(() => NavigationService.pop(2));
    expect(screen.getByText('DappView {"url":"a"}')).toBeTruthy();
    act(() => NavigationService.replaceWithoutThrottle({ screen: 'About' }));
    expect(current()).toBe('About');
    // About took the place of DappView a, so only the tabs lie below it; a count of 0 still takes
    // it away.
    act(() => NavigationService.pop(0));
    expect(current()).toBe('AssetsTab');
  });

  it('reaches a tab from a screen above the tabs', () => {
    start();
    open('Setting');
    open('MarketTab');
    expect(current()).toBe('MarketTab');
  });

  it('ignores unknown names, and the market while the version is in review', () => {
    // The entry joins platform and version, so it hides the market for exactly the running
    // version. It must be stored before the tree renders the tabs.
    showLocalData(featureToggleDb, { hidden: [`web:${getReadableVersion()}`] });
    start();
    expect(screen.getAllByRole('tab')).toHaveLength(3);
    open('MarketTab');
    open('Nowhere');
    expect(current()).toBe('AssetsTab');
  });

  it('lays sheets over the screen and leaves them for a screen that one of them opens', () => {
    start();
    openIn('NavModalStack', 'FunctionBarModal');
    openIn('NavModalStack', 'TermsModal');
    expect(current()).toBe('TermsModal');
    act(() => NavigationService.pop());
    expect(current()).toBe('FunctionBarModal');
    // Setting belongs to the main stack, so both sheets are left. The next step back lands on
    // AssetsTab and not on a sheet.
    open('Setting');
    expect(current()).toBe('Setting');
    act(() => NavigationService.back());
    expect(current()).toBe('AssetsTab');
  });

  it('keeps the screens of a modal stack apart and closes the whole stack', () => {
    start();
    open('Setting');
    openIn('SignFlowModal', 'SignFlow');
    // Setting is open in the main stack too, but the call from inside SignFlowModal opens another
    // one in that stack.
    open('Setting');
    act(() => NavigationService.popToTop());
    expect(current()).toBe('SignFlow');
    // On the first screen there is nothing to take away, also not from the stacks around it.
    act(() => NavigationService.popToTop());
    expect(current()).toBe('SignFlow');
    open('Setting');
    // Both stacks hold a Setting, so the name alone can't tell which one shows now. The step back
    // to AssetsTab settles it: from the inner one it would have led to SignFlow.
    act(() => NavigationService.popStack());
    expect(current()).toBe('Setting');
    act(() => NavigationService.back());
    expect(current()).toBe('AssetsTab');
  });

  it('merges parameters into a route below the current one', () => {
    start();
    open('WalletDetail', { id: 1 });
    // The key of the last route, read while WalletDetail is on top, still addresses it after
    // Setting covers it.
    const { key } = app.navigations.WalletDetail?.getState().routes.at(-1) ?? {};
    open('Setting');
    act(() => NavigationService.setParams({ name: 'mine' }, String(key)));
    act(() => NavigationService.back());
    expect(screen.getByText('WalletDetail {"id":1,"name":"mine"}')).toBeTruthy();
  });

  it('reports each change of the screen once', () => {
    start();
    open('Setting');
    // New parameters change the navigation state but not the screen name, so no second view is
    // reported. The first AssetsTab is missing from the list too, because the starting screen is
    // only remembered.
    open('Setting', { changed: true });
    act(() => NavigationService.back());
    expect(app.views).toEqual(['Setting', 'AssetsTab']);
  });
});

describe('while the lock covers the app', () => {
  it('hides all that lies below, dialogs and toasts too, until it is gone', () => {
    render(
      <>
        {tree(true)}
        <Modal isVisible>
          <Text>choice</Text>
        </Modal>
        <OverlayContainer />
        <ToastContainer />
      </>,
    );
    const onCancel = vi.fn();
    // Lists the number of reachable tabs, then those texts that can be found. The 300 ms let
    // animations and timers finish first.
    const seen = () => {
      pass(300);
      return [
        screen.queryAllByRole('tab').length,
        ...['choice', 'question', 'sending', 'unlocked'].filter((text) => screen.queryByText(text)),
      ];
    };
    act(() => showPrompt({ title: 'question', onCancel }));
    act(() => Toast.loading('sending'));
    expect(seen()).toEqual([4, 'choice', 'question', 'sending']);
    lock();
    // Role queries skip hidden elements, so the count of tabs drops to 0 although the tabs stay
    // mounted.
    expect(seen()).toEqual([0]);
    // A toast raised during the lock shows above it, and afterwards it stands in place of the
    // loading toast.
    act(() => Toast.success('unlocked'));
    expect(seen()).toEqual([0, 'unlocked']);
    act(() => lockNavigation.popStack());
    expect(seen()).toEqual([4, 'choice', 'question', 'unlocked']);
    // Being covered must not count as an answer: the prompt returns with its callback unused and
    // its button still works.
    expect(onCancel).not.toHaveBeenCalled();
    act(() => screen.getByTestId('promptCancel').click());
    expect(onCancel).toHaveBeenCalledOnce();
  });

  it('keeps every other call waiting, in order, until it is unlocked', () => {
    start();
    open('Setting');
    open('About');
    lock();
    expect(screen.getByText('DoorGesture {"isCover":true}')).toBeTruthy();

    // Four calls wait. Played in order on the tabs, Setting and About, pop and back clear both
    // screens, then Language and Currency open.
    act(() => {
      NavigationService.pop();
      NavigationService.back();
      NavigationService.navigate({ screen: 'Language' });
      NavigationService.navigate({ screen: 'Currency' });
    });
    // A long wait shows that the calls are held by the lock and not merely by a delay.
    pass(1000);
    expect(current()).toBe('DoorGesture');

    act(() => lockNavigation.navigate({ screen: 'DoorPassword', passProps: { isCover: true } }));
    expect(current()).toBe('DoorPassword');
    act(() => lockNavigation.popStack());
    expect(current()).toBe('About');
    // With the lock gone, its own navigation has nothing to act on and must not take About away.
    act(() => lockNavigation.pop());
    expect(current()).toBe('About');

    pass(100);
    expect(current()).toBe('Currency');
    // Two steps reach the tabs, so only Language and Currency lay above them. Had pop and back
    // been lost, this would end on About.
    act(() => NavigationService.pop(2));
    expect(current()).toBe('AssetsTab');
  });

  it('stays whatever the screens below do with their own navigation', () => {
    start();
    open('Setting');
    openIn('SignFlowModal', 'SignFlow');
    lock();
    // These calls go straight to the screens' navigation objects or come from the browser, so the
    // queue in NavigationService can't hold them. The router guard of the root stack has to.
    act(() => app.navigations.SignFlow?.goBack());
    act(() => app.navigations.Setting?.navigate('About'));
    act(() => app.navigations.Setting?.navigate('NavModalStack', { screen: 'TermsModal' }));
    act(() => window.dispatchEvent(new PopStateEvent('popstate')));
    expect(current()).toBe('DoorGesture');
  });

  it('comes back after a restart of the tree', () => {
    store.dispatch(gestureLock);
    const { rerender } = start();
    const restart = () => {
      // Rendering something else in between unmounts RootNavigator; otherwise its initial route
      // would be kept and not chosen anew.
      rerender(<div />);
      rerender(tree(false));
    };
    NavigationService.setAppInstance({ setState: ({ restarting }) => restarting && restart() });
    act(() => NavigationService.restartApp());
    expect(current()).toBe('DoorGesture');
    // Unlocking replaces the lock with MainStack, because after a start on the lock no app lies
    // beneath it. The second restart then finds the app unlocked and opens the tabs, though a
    // gesture password is still set.
    act(() => lockNavigation.replace({ screen: 'MainStack' }));
    expect(current()).toBe('AssetsTab');
    act(() => NavigationService.restartApp());
    expect(current()).toBe('AssetsTab');
  });
});

it("goes back one step with the browser's back button and keeps names and titles out of the address", () => {
  const { href } = window.location;
  start();
  open('Setting', { secret: 'words' });
  // The parameters hold a secret, so neither they nor the route name may reach the address or the
  // title.
  expect([window.location.href, document.title]).toEqual([href, '']);
  act(() => window.dispatchEvent(new PopStateEvent('popstate')));
  expect(current()).toBe('AssetsTab');
});
