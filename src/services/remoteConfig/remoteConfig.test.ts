/*
 * Runs the real update functions against a store started for the test, with the services around
 * them replaced by `remote`. A test fills `remote.entries` or sets the answer of a mock, starts a
 * run, and then reads the states. The dispatched actions collect in `actions`, which shows whether
 * a value was written at all and not just what it ended up as.
 */
import type { UnknownAction } from 'redux';
import { beforeEach, expect, test, vi } from 'vitest';
import { captureException } from '@/base/errorReporter';
import {
  chainThemeState,
  featureToggleState,
  functionBarState,
  grayScalesState,
  networkThemeState,
} from '@/store/localData/configStates';
import { globalCurrenciesState, globalDiffTimeState } from '@/store/localData/globalStates';
import { startLocalDataStore } from '@/store/localData/testStore';
import { configTimestamp, init, updateGrayScales, updateHotConfig } from './remoteConfig';

/**
 * `vi.mock` factories are moved above the imports, so what they refer to has to be created by
 * `vi.hoisted`.
 */
const remote = vi.hoisted(() => ({
  entries: {} as Record<string, unknown>,
  getGlobal: vi.fn(),
  getGrayScales: vi.fn(),
  clearQueue: vi.fn(),
  updateNotifications: vi.fn(async () => []),
}));

vi.mock('@/platform/remoteConfigClient', async (load) => ({
  ...(await load<object>()),
  createVantorHooks: (_namespace: string, entry: string) => {
    const sync = async (fallback: unknown) => {
      // An entry that a test leaves out yields the fallback the caller passed in, and an Error
      // stands for a request that fails.
      const value = remote.entries[entry] ?? fallback;
      if (value instanceof Error) throw value;
      return value;
    };
    // Any property gives the same function, so the entry's name decides the answer and the name of
    // the sync method does not matter.
    return new Proxy({}, { get: () => sync });
  },
}));
vi.mock('@/store/database/realm', () => ({ tryRealm: () => [true, undefined] }));
vi.mock('@/base/errorReporter', () => ({ captureException: vi.fn(), addBreadcrumb: vi.fn() }));
vi.mock('@/services/api/api', () => ({
  api: { global: { getGlobal: remote.getGlobal }, sites: { getGrayScales: remote.getGrayScales } },
}));
vi.mock('@/wallet/signRequest/TransactionQueueService', () => ({
  TransactionQueueService: { getInstance: () => ({ clear: remote.clearQueue }) },
}));
vi.mock('@/services/notifications/notifications', () => ({
  notificationCenter: { updateNotifications: remote.updateNotifications },
}));

let actions: UnknownAction[];

beforeEach(() => {
  // This forgets recorded calls but not the answers an earlier test has set, which is why the
  // default answers are given again below.
  vi.clearAllMocks();
  remote.entries = {};
  // The server's clock agrees with the device's here, so the offset stays about 0.
  remote.getGlobal.mockResolvedValue({ timestamp: Math.round(Date.now() / 1000), locales: ['en-US'] });
  remote.getGrayScales.mockResolvedValue({});
  actions = startLocalDataStore();
});

test('a run stores every entry, the built-in value where the service has none', async () => {
  remote.entries = { 'chain-theme': { EOS: '#000000' }, 'feature-toggle': { zksync: false } };
  await updateHotConfig();
  expect(chainThemeState.get()).toEqual({ EOS: '#000000' });
  expect(networkThemeState.get()).toMatchObject({ ETHEREUM_1: '#0790C4', ETHEREUM_43114: '#FB5758' });
  expect(featureToggleState.get()).toEqual({ zksync: false });
  expect(globalCurrenciesState.get()).toHaveLength(14);
  expect(actions).toContainEqual({
    type: 'UPDATE_QUANDREL_API_CONFIG',
    payload: expect.objectContaining({ otc: expect.stringMatching(/\/v1\/otc$/) }),
  });

  // Neither an empty toggle nor the currencies known already are written.
  remote.entries = {};
  // Emptied in place, because the store goes on adding to this very array; a new one would stay
  // empty.
  actions.length = 0;
  await updateHotConfig();
  expect(featureToggleState.get()).toEqual({ zksync: false });
  expect(actions).not.toContainEqual(
    expect.objectContaining({ payload: expect.objectContaining({ key: 'globalCurrencies' }) }),
  );
});

// The first run has no entries and so stores the built-in values, which each wrong value must then
// leave as they are. The last of the bad bars shows that a single bad button under "*" is enough
// to refuse the whole entry, even when the other networks are fine.
test('a wrong value keeps the last good one, so no button goes', async () => {
  await updateHotConfig();
  const bars = functionBarState.get();
  expect(bars['eip155:1']).toContainEqual(expect.objectContaining({ text: 'function_bar_transfer' }));
  const badBars = [
    {},
    { '*': [] },
    { '*': 'x' },
    { '*': [null] },
    { '*': [{ text: 7 }] },
    { ...bars, '*': [{}] },
  ];
  for (const wrong of badBars) {
    remote.entries = {
      'caip-function-bars2': wrong,
      'chain-theme': { EOS: 7 },
      currencies: [{}],
      'quandrel-api': { otc: 7 },
    };
    actions.length = 0;
    await updateHotConfig();
    expect(functionBarState.get()).toEqual(bars);
    expect(chainThemeState.get()).toHaveProperty('ETHEREUM');
    expect(globalCurrenciesState.get()).toHaveLength(14);
    // The API configuration has no last good value to write again, so a wrong one must cause no
    // action.
    expect(actions).not.toContainEqual(expect.objectContaining({ type: 'UPDATE_QUANDREL_API_CONFIG' }));
  }
});

test('an entry that fails keeps the others of its run from being stored', async () => {
  // The theme is good, but the failure of the other entry rejects the joint wait before the first
  // setter runs, so the theme state stays empty.
  remote.entries = { 'chain-theme': { EOS: '#000000' }, torvi: new Error('broken') };
  await expect(init()).rejects.toThrow('broken');
  expect(chainThemeState.get()).toEqual({});
  expect(captureException).toHaveBeenCalledWith(new Error('broken'), { tags: { cause: 'lunch' } });
});

test('without the global record the entries are stored all the same', async () => {
  remote.getGlobal.mockRejectedValue('api is abnormal');
  await expect(init()).rejects.toBe('api is abnormal');
  // `init` rejects as soon as the global record fails, while the entries are still on their way,
  // hence the wait.
  await vi.waitFor(() => expect(chainThemeState.get()).toHaveProperty('ETHEREUM'));
});

// The device's clock is rounded to the nearest second. 400 ms rounds down to 1,700,000,000 and
// leaves 10; 500 ms rounds up to 1,700,000,001 and leaves 9; 500 ms before the second rounds up to
// 1,700,000,000 and leaves 10 again.
test.each([
  [400, 10],
  [500, 9],
  [-500, 10],
])('with the local clock %i ms past the second the offset is %i s', (milliseconds, offset) => {
  vi.useFakeTimers({ now: 1_700_000_000_000 + milliseconds });
  configTimestamp(1_700_000_010);
  // The same offset again and the NaN that comes from a missing timestamp are both dropped, so one
  // action remains.
  configTimestamp(1_700_000_010);
  configTimestamp(undefined as never);
  expect(globalDiffTimeState.get()).toBe(offset);
  expect(actions).toHaveLength(1);
  vi.useRealTimers();
});

test('only an object replaces the rules that switch features off', async () => {
  const rules = { MarketTab: { Trade: { disabled: true, reason: 'policy' } } };
  // The proper rules come first, so that the answers after them have something to leave in force.
  for (const answer of [rules, [], null, 'maintenance', Promise.reject(new Error('offline'))]) {
    // `Promise.resolve` hands back a promise it is given, so the last answer still rejects.
    remote.getGrayScales.mockReturnValue(Promise.resolve(answer));
    await updateGrayScales();
    await vi.waitFor(() => expect(grayScalesState.get()).toEqual(rules));
  }
});
