import { act, fireEvent, render, screen } from '@testing-library/react';
import { Provider } from 'react-redux';
import { legacy_createStore } from 'redux';
import { beforeEach, expect, test, vi } from 'vitest';
import { GuideTips } from './GuideTips';

const app = vi.hoisted(() => ({
  version: '2.13.0',
  navigateWithoutThrottle: vi.fn(),
  writes: 0,
  set: (_change: (tips: object) => object): void => {},
}));
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: app }));
vi.mock('@/base/device', () => ({ getVersion: () => app.version }));
vi.mock('@/store/wallets/walletSelectors', () => ({
  selectCurrentWallet: ({ wallet }: { wallet: object }) => wallet,
}));
vi.mock('@/store/deviceSelectors', () => ({
  selectIsNewInstalled: ({ isNewInstalled }: { isNewInstalled: boolean }) => isNewInstalled,
}));
vi.mock('@/store/localData/featureRecords', () => ({
  tipsState: { get: ({ tips }: { tips: object }) => tips, set: (change: never) => app.set(change) },
}));

type Tips = Record<string, number | string>;

const NOTHING_DUE: Tips = { switchNewWallet: 2, newVersionOnboard: '' };

interface Start {
  isOffline?: boolean;
  isNewInstalled?: boolean;
  tips?: Tips;
}

function open({ isOffline = false, isNewInstalled = false, tips: firstTips = NOTHING_DUE }: Start) {
  const start = { wallet: { chainType: 'ETHEREUM' }, isNewInstalled, tips: firstTips };
  const store = legacy_createStore(
    (state: typeof start | undefined = start, action: { type: string; tips?: Tips }) =>
      action.tips ? { ...state, tips: action.tips } : state,
  );
  app.writes = 0;
  app.set = (change) => {
    app.writes += 1;
    store.dispatch({ type: 'TIPS', tips: change(store.getState().tips) as Tips });
  };
  render(
    <Provider store={store}>
      <GuideTips isOffline={isOffline} />
    </Provider>,
  );
  return store;
}

const wait = (time = 1000) => act(async () => vi.advanceTimersByTimeAsync(time));

beforeEach(() => {
  vi.useFakeTimers({
    toFake: ['setTimeout', 'clearTimeout', 'requestAnimationFrame', 'Date', 'performance'],
  });
  vi.clearAllMocks();
  app.version = '2.13.0';
});

test('the tips come one after the other, each of them once', async () => {
  const store = open({ tips: { switchNewWallet: 1, switchNetwork: 0, functionBar: 0, helpCenter: 0 } });
  for (const [tip, closedBy] of [
    ['tipSwitchWallet', 'modalBackdrop'],
    // As with a screen reader, which reaches nothing beside the tip.
    ['tipSwitchNetwork', 'tipSwitchNetwork'],
    ['tipFunctionBar', 'modalBackdrop'],
  ] as const) {
    await wait();
    expect(screen.getByTestId(tip)).toBeTruthy();
    fireEvent.click(screen.getByTestId(closedBy));
    await wait(2000);
  }
  const go = screen.getByTestId('guideHelpCenter');
  fireEvent.click(go);
  fireEvent.click(go);
  await wait();
  expect(screen.queryByTestId('modalBackdrop')).toBeNull();
  expect(store.getState().tips).toEqual({
    switchNewWallet: 2,
    switchNetwork: 2,
    functionBar: 2,
    helpCenter: 2,
  });
});

test('two tips that close together both stay closed', async () => {
  const store = open({ isOffline: true, tips: { helpCenter: 1 } });
  fireEvent.click(screen.getByTestId('guideOffline'));
  fireEvent.click(screen.getByTestId('guideHelpCenter'));
  await wait();
  expect(store.getState().tips).toEqual({ helpCenter: 2, offlineGuide: 1 });
});

test.each([
  ['2.13.0', true, 1, 0],
  ['2.10.0', true, 1, 0],
  ['2.10.0', false, 1, 1],
  ['2.13.0', false, 0, 0],
])('version %s, new on the device: %s', async (version, isNewInstalled, writes, sheets) => {
  app.version = version;
  open({ isNewInstalled });
  await wait();
  expect([app.writes, app.navigateWithoutThrottle.mock.calls.length]).toEqual([writes, sheets]);
});
