/*
 * Tests when useAssetRefresh starts a refresh, using fake timers and refreshes that end by hand.
 * The mocked refreshAssets puts each promise into `fetches`, so the length of that list counts the
 * refreshes and `settle` decides when and how the latest one ends. Leaving the page, coming back
 * and signing in arrive as events, while wallet, payments and connection change through
 * `rerender`. A refresh that is not settled stays open, which several tests rely on.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import { eventBus, openEventBus } from '@/base/eventBus';
import { PeriodicTask } from '@/services/tasks/tasks';
import { updateAuthToken } from '@/store/deviceActions';
import type { WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { mainnet } from '@/store/wallets/testStore';
import { useAssetRefresh } from './useAssetRefresh';

interface Fetch {
  wallet: string;
  resolve: () => void;
  reject: (error: Error) => void;
}

/**
 * The mock keeps a reference to this array, so it is emptied in place between tests and not
 * replaced.
 */
const fetches = vi.hoisted(() => [] as Fetch[]);
const refreshWithoutLogin = vi.hoisted(() => vi.fn(async (_wallet: WalletRecord) => {}));
vi.mock('./refreshAssets', () => ({
  refreshAssets: ({ id }: WalletRecord) =>
    new Promise<void>((resolve, reject) => fetches.push({ wallet: id, resolve, reject })),
  refreshWithoutLogin,
  updateLocalEthTokenConfig: () => {},
}));

const MINUTE = 60_000;

/**
 * The async variant lets promises settle between timers, and `act` applies the state updates that
 * follow.
 */
const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
const emit = (event: string, ...values: unknown[]) =>
  act(async () => void openEventBus.emit(event, ...values));
const appear = () => emit('Asset/didAppear/List');
const disappear = () => emit('Asset/didDisappear');

/** Ends the refresh that was asked for last. */
const settle = (error?: Error) =>
  act(async () => {
    // Only the newest refresh is ended; earlier ones that are still open stay so.
    const last = fetches.at(-1);
    if (error) last?.reject(error);
    else last?.resolve();
  });

interface Properties {
  id: string;
  waitingTxCount?: number;
  isOffline?: boolean;
}

const open = (isHomeVisible = true) =>
  renderHook(
    ({ id, waitingTxCount = 0, isOffline = false }: Properties) => {
      // Every render makes a new wallet object with the same id, so the tests also show that a new
      // reference alone starts no refresh.
      const wallet = { id, address: id } as WalletRecord;
      return useAssetRefresh({ wallet, network: mainnet, isHomeVisible, waitingTxCount, isOffline });
    },
    { initialProps: { id: 'alice' } as Properties },
  );

beforeEach(() => {
  vi.useFakeTimers();
  fetches.length = 0;
  refreshWithoutLogin.mockClear();
  startStore();
  // Most tests run signed in; without a token the hook turns to refreshWithoutLogin.
  dispatch(updateAuthToken('token'));
});

afterEach(() => {
  vi.useRealTimers();
  // Tasks and listeners live outside the component and would otherwise run on into the next test.
  PeriodicTask.removeAll();
  eventBus.removeAllListeners();
});

it('refreshes at once, then a minute after each refresh has ended, however it ended', async () => {
  open();
  await wait(20);
  // Two minutes pass with the first refresh still open and no second one starts, so the minute is
  // counted from the end of a refresh and not from its start.
  await wait(2 * MINUTE);
  expect(fetches).toHaveLength(1);
  await settle(new Error('offline'));
  await wait(MINUTE);
  expect(fetches).toHaveLength(2);
  await wait(MINUTE);
  expect(fetches).toHaveLength(2);
  await settle(new Error('offline'));
  await wait(MINUTE);
  expect(fetches).toHaveLength(3);
});

it('rests while the home page is out of view and refreshes when it is back', async () => {
  open();
  await wait(20);
  await settle();
  await disappear();
  await wait(5 * MINUTE);
  expect(fetches).toHaveLength(1);
  await appear();
  expect(fetches).toHaveLength(2);
  await settle();
  await wait(MINUTE);
  expect(fetches).toHaveLength(3);
});

it('stays at rest when the page was left during the first refresh or a pull', async () => {
  const { result } = open();
  await wait(20);
  // The order is the point: the refresh ends after the page was left, and its end must not set the
  // timer going again.
  await disappear();
  await settle();
  await wait(5 * MINUTE);
  expect(fetches).toHaveLength(1);

  await appear();
  await settle();
  act(() => void result.current.refresh());
  expect(result.current.isRefreshing).toBe(true);
  await disappear();
  await settle();
  expect(result.current.isRefreshing).toBe(false);
  await wait(5 * MINUTE);
  // One refresh at the start, one on coming back and one by the pull.
  expect(fetches).toHaveLength(3);
});

it('goes on with the wallet that the user has switched to, also during the first refresh', async () => {
  const { rerender, result } = open();
  await wait(20);
  // Without a wallet and a network the event does not end the first loading; the one that names
  // both does.
  await emit('assetListStopLoading');
  expect(result.current.isFirstLoading).toBe(true);
  await emit('assetListStopLoading', 'alice', mainnet.id);
  expect(result.current.isFirstLoading).toBe(false);
  rerender({ id: 'bob' });
  expect(result.current.isFirstLoading).toBe(true);
  await settle();
  // Only the order of the wallets is checked, not whether bob's refresh began before alice's had
  // ended.
  expect(fetches.map(({ wallet }) => wallet)).toEqual(['alice', 'bob']);
});

it('refreshes as soon as a payment has reached a block', async () => {
  const { rerender } = open();
  await wait(20);
  await settle();
  // A payment that starts to wait changes nothing. The refresh comes when the count falls back to
  // 0.
  rerender({ id: 'alice', waitingTxCount: 1 });
  expect(fetches).toHaveLength(1);
  rerender({ id: 'alice' });
  expect(fetches).toHaveLength(2);
});

it('refreshes as soon as the user has signed in again, or the connection is back', async () => {
  const { rerender } = open();
  await wait(20);
  await settle(new Error('login modal is visible'));
  await emit('auth/done');
  expect(fetches).toHaveLength(2);
  rerender({ id: 'alice', isOffline: true });
  expect(fetches).toHaveLength(2);
  // The refresh after signing in was never settled, so the returning connection starts another one
  // beside it.
  rerender({ id: 'alice' });
  expect(fetches).toHaveLength(3);
});

it('asks the node alone before the login, and does nothing more once it has gone', async () => {
  dispatch(updateAuthToken(null));
  const { result, rerender, unmount } = open();
  await wait(MINUTE);
  expect(result.current.isFirstLoading).toBe(false);
  rerender({ id: 'bob' });
  await wait(20);
  expect(result.current.isFirstLoading).toBe(false);
  expect(fetches).toHaveLength(0);
  // A full minute has passed for alice, yet she was asked for once: this path does not repeat by
  // the minute.
  expect(refreshWithoutLogin.mock.calls.map(([{ id }]) => id)).toEqual(['alice', 'bob']);
  await emit('auth/done');
  await wait(20);
  expect(fetches).toHaveLength(1);
  // Unmounted while a refresh is open, so its end, the event and the passing time each get a
  // chance to start something.
  unmount();
  await settle();
  await appear();
  await wait(5 * MINUTE);
  expect(fetches).toHaveLength(1);
  expect(PeriodicTask.tasks).toHaveLength(0);
});
