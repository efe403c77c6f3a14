/*
 * Checks that startApp runs once for each process, and that a failed start leaves the way open for
 * another. The modules around it are mocked, and calls holds the mocks whose use is counted. Each
 * test imports startApp anew, because its memory of a running start lies in module variables.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { configureStore } from '@/store/configureStore';

type OnRestored = Parameters<typeof configureStore>[0];

const calls = vi.hoisted(() => ({
  report: vi.fn(),
  initReports: vi.fn(),
  bootstrap: vi.fn(),
  setOffline: vi.fn(),
  configure: vi.fn<(onRestored: OnRestored) => void>(),
}));

vi.mock('@/base/device', () => ({ resetDeviceToken: async () => {} }));
vi.mock('@/base/errorReporter', () => ({
  ErrorReporter: { init: calls.initReports, captureMessage: calls.report },
}));
vi.mock('@/app/navigation/firstScreen', () => ({
  loadFirstScreen: async () => {},
  loadOtherScreens: async () => {},
}));
vi.mock('@/app/start/AppServices', () => ({}));
vi.mock('@/app/start/bootstrap', () => ({ bootstrap: calls.bootstrap }));
vi.mock('@/app/start/migration', () => ({ init: async () => {} }));
vi.mock('@/services/translations/storedTexts', () => ({ loadStoredTexts: async () => {} }));
// The wrapper is async, so an error thrown by calls.configure becomes a rejected promise, which
// startApp reports as 'init store'.
vi.mock('@/store/configureStore', () => ({
  configureStore: async (onRestored: OnRestored) => calls.configure(onRestored),
}));
vi.mock('@/store/localData/globalSetters', () => ({ updateIsOffline: calls.setOffline }));
vi.mock('@/store/networks/selectNetwork', () => ({ selectNetworkByWallet: () => undefined }));
// Identity, wallets and current wallet are all empty, so the search for lost records ends before
// it needs any other selector.
vi.mock('@/store/wallets/walletSelectors', () => ({
  selectCurrentWallet: () => ({}),
  selectAllWallets: () => [],
  selectIdentity: () => ({ identifier: '' }),
}));

const store = { name: 'store' } as unknown as Parameters<OnRestored>[1];

/** The start of a new process. */
const load = async () => (await import('./startApp')).startApp;

beforeEach(() => {
  // Makes the next import evaluate startApp again, with no start running and nothing prepared.
  vi.resetModules();
  vi.resetAllMocks();
  // resetAllMocks has removed the implementation as well, and without one the store would never
  // arrive.
  calls.configure.mockImplementation((onRestored) => onRestored(undefined, store));
});

test('root components that the system builds anew share one store and one run of the services', async () => {
  const startApp = await load();
  // The second call comes while the first start is still running and gets the same promise.
  expect(await Promise.all([startApp(), startApp()])).toEqual([store, store]);
  expect(await startApp()).toBe(store);
  // Whether the last run ended offline tells nothing of this one.
  expect(calls.setOffline.mock.calls).toEqual([[false]]);
  // bootstrap sits behind two timers that begin only after the store is returned.
  await vi.waitFor(() => expect(calls.bootstrap).toHaveBeenCalled());
  for (const call of [calls.initReports, calls.configure, calls.bootstrap]) {
    expect(call).toHaveBeenCalledOnce();
  }
});

// The first case throws before the store exists, the second hands an error to the callback in
// place of a store.
test.each<[string, (onRestored: OnRestored) => void]>([
  [
    'init store failed: please open realm',
    () => {
      throw new Error('please open realm');
    },
  ],
  ['restore persisted store failed: disk', (onRestored) => onRestored(new Error('disk'))],
])('a start that ends with "%s" is reported and can be tried again', async (report, configure) => {
  const startApp = await load();
  // Replaces the implementation for one call only, so the second try succeeds.
  calls.configure.mockImplementationOnce(configure);
  // The part after the colon is the original message: 'disk' in the second case.
  await expect(startApp()).rejects.toThrow(report.split(': ')[1]);
  expect(calls.report).toHaveBeenCalledExactlyOnceWith(report);
  expect(calls.bootstrap).not.toHaveBeenCalled();

  expect(await startApp()).toBe(store);
  await vi.waitFor(() => expect(calls.bootstrap).toHaveBeenCalledOnce());
  // The preparation had succeeded before the failure and is not repeated.
  expect(calls.initReports).toHaveBeenCalledOnce();
});
