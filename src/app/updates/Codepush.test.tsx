/*
 * Checks which deployment is synced, when an update may be installed and how the screen switches
 * deployments. The updater, the screen and the overlays are real, while the platform, storage and
 * navigation are mocked. The mocks share `app`: the setter writes `storedKey` and the selector
 * reads it, so a save on the screen shows in the key of the next sync.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { Provider } from 'react-redux';
import { legacy_createStore as createStore } from 'redux';
import { beforeEach, expect, it, vi } from 'vitest';
import { openEventBus } from '@/base/eventBus';
import { showPrompt } from '@/ui/dialog/showPrompt';
import type { ScreenProps } from '@/ui/navigation/withScreenComponent';
import { Overlay, OverlayContainer } from '@/ui/overlay/Overlay';
import { Codepush } from './Codepush';
import { otaUpdater } from './otaUpdater';

const [STAGING, PRODUCTION] = ['staging-key-of-ios', 'production-key-of-ios'];
/**
 * Mock factories are hoisted above the imports, so the object they share has to be hoisted too.
 */
const app = vi.hoisted(() => ({
  storedKey: '',
  sync: vi.fn(),
  pop: vi.fn(),
  restartApp: vi.fn(),
  screen: 'AssetsTab',
}));
// The keys are spelled out here because `STAGING` and `PRODUCTION` have no value yet when this
// factory runs.
vi.mock('@/base/buildConfig', async (load) => ({
  ...(await load<object>()),
  CODEPUSH_CONFIG: {
    ios: [
      { name: 'staging', value: 'staging-key-of-ios' },
      { name: 'production', value: 'production-key-of-ios' },
    ],
  },
}));
vi.mock('@/platform/scriptUpdates', () => ({ scriptUpdates: { sync: app.sync } }));
vi.mock('@/store/localData/globalSelectors', () => ({ selectCodepushKey: () => app.storedKey }));
vi.mock('@/store/localData/globalSetters', () => ({
  updateCodepushKey: (key: string) => {
    app.storedKey = key;
  },
}));
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: {
    pop: app.pop,
    restartApp: app.restartApp,
    execDelayTaskSoon: () => {},
    getCurrentScreenName: () => app.screen,
  },
}));

beforeEach(() => {
  // This clears the recorded calls, but `storedKey` and `screen` carry over from one test to the
  // next.
  vi.clearAllMocks();
  vi.useFakeTimers();
  // Vitest runs the returned function after each test.
  return () => void vi.useRealTimers();
});

const syncedKeys = () => app.sync.mock.calls.map(([{ deploymentKey }]) => deploymentKey);

it('follows production until another deployment is stored', () => {
  app.storedKey = '';
  otaUpdater.init();
  app.storedKey = STAGING;
  otaUpdater.init();
  expect(syncedKeys()).toEqual([PRODUCTION, STAGING]);
});

it('installs an update only over a tab where nothing is being asked', () => {
  otaUpdater.init();
  // The callback from a single sync is asked again after each change, so it has to look at the
  // present state.
  const { mayInstall } = app.sync.mock.lastCall?.[0] ?? {};
  render(<OverlayContainer />);
  expect(mayInstall()).toBe(true);
  act(() => showPrompt({ title: 'password' }));
  expect(mayInstall()).toBe(false);
  act(() => void Overlay.close());
  expect(mayInstall()).toBe(true);
  app.screen = 'ImportMnemonic';
  expect(mayInstall()).toBe(false);
});

it('moves the app to the chosen deployment', () => {
  app.storedKey = PRODUCTION;
  const navigation = { addListener: () => () => {}, isFocused: () => true, setOptions: () => {} };
  const place = { navigation, route: { key: 'Codepush-1', name: 'Codepush' } } as unknown as ScreenProps;
  render(
    <Provider store={createStore(() => ({}))}>
      <Codepush {...place} />
    </Provider>,
  );
  // The event is addressed by the route key given in `place`; the two must match.
  const save = () => act(() => void openEventBus.emit('Codepush-1', 'handleSave'));
  // Just the first seven characters of a key are shown: 'production-key-of-ios' ends up as
  // 'product...'.
  expect(screen.getAllByText(/ - /).map(({ textContent }) => textContent)).toEqual([
    'staging - staging...',
    'production - product...',
  ]);

  // Saving the deployment already in use goes back one screen.
  save();
  expect(app.pop).toHaveBeenCalledTimes(1);

  fireEvent.click(screen.getByTestId('cp-staging-0'));
  // A tap only marks the choice; the key is stored on saving.
  expect(app.storedKey).toBe(PRODUCTION);
  save();
  expect([app.storedKey, app.restartApp.mock.calls.length]).toEqual([STAGING, 0]);
  // The restart waits for a timer. The one synced key shows that the first save, which changed
  // nothing, started no sync.
  act(() => void vi.advanceTimersByTime(1000));
  expect([syncedKeys(), app.restartApp.mock.calls.length]).toEqual([[STAGING], 1]);
});
