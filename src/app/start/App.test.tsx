import { act, render, screen } from '@testing-library/react';
import { useEffect } from 'react';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { ErrorReporter } from '@/app/base/errorReporter';
import { closeRealm, openRealm } from '@/app/database/realm';
import { NavigationService } from '@/app/navigation/NavigationService';
import type { AppStore } from '@/app/store/configureStore';
import { storeAccessor } from '@/app/store/storeAccessor';
import { loadDefaultTranslation } from '@/i18n/locales';
import { hideSplash } from '@/platform/splash';
import { DatabaseGate } from './App';
import { bootstrap } from './bootstrap';

const start = vi.hoisted(() => ({
  isFree: true,
  stepBack: async (): Promise<void> => {},
  configure: (_onRestored: (error: unknown, store?: object) => void): void => {},
  trees: [] as string[],
}));

vi.mock('@/app/base/device', () => ({ resetDeviceToken: async () => {}, getDeviceLocale: () => 'de-DE' }));
vi.mock('@/app/base/errorReporter', () => ({
  ErrorReporter: { init: vi.fn(), captureMessage: vi.fn(), doNothing: () => {} },
  captureException: vi.fn(),
}));
vi.mock('@/app/database/realm', () => ({ openRealm: vi.fn(async () => {}), closeRealm: vi.fn() }));
vi.mock('@/app/links/deepLinkRouter', () => ({ deepLinkRouter: { init: vi.fn() } }));
vi.mock('@/app/start/bootstrap', () => ({ bootstrap: vi.fn() }));
vi.mock('@/app/start/migration', () => ({ init: async () => {} }));
vi.mock('@/app/store/configureStore', () => ({
  configureStore: async (onRestored: (error: unknown, store?: object) => void) => start.configure(onRestored),
}));
vi.mock('@/chains/networks/selectNetwork', () => ({ selectNetworkByWallet: () => undefined }));
vi.mock('@/wallet/records/walletSelectors', () => ({ selectCurrentWallet: () => undefined }));
vi.mock('@/platform/splash', () => ({ hideSplash: vi.fn(async () => {}) }));
vi.mock('@/platform/singleInstance', () => ({
  claimInstance: async (stepBack: () => Promise<void>) => {
    start.stepBack = stepBack;
    return start.isFree;
  },
  takeOverInstance: async () => {},
}));
vi.mock('@/app/start/AppTree', () => ({
  AppTree: ({ store, isStartApp }: { store: { name: string }; isStartApp: boolean }) => {
    useEffect(() => {
      start.trees.push(`${store.name} ${isStartApp}`);
      return () => void start.trees.push('gone');
    }, [store, isStartApp]);
    return 'the app';
  },
}));

const settle = () => act(() => new Promise((resolve) => setTimeout(resolve, 5)));

async function open() {
  const view = render(<DatabaseGate />);
  await settle();
  await settle();
  return view;
}

beforeAll(async () => {
  await loadDefaultTranslation('de-DE');
});
beforeEach(() => {
  vi.clearAllMocks();
  start.isFree = true;
  start.trees = [];
  start.configure = (onRestored) => onRestored(undefined, { name: 'store' } as unknown as AppStore);
});

test('a soft restart builds a new tree over the same store and starts no service again', async () => {
  const view = await open();
  expect(start.trees).toEqual(['store true']);
  expect(hideSplash).toHaveBeenCalledOnce();

  act(() => NavigationService.restartApp());
  await settle();
  expect(start.trees).toEqual(['store true', 'gone', 'store false']);
  expect(bootstrap).toHaveBeenCalledOnce();
  expect(closeRealm).not.toHaveBeenCalled();

  view.unmount();
  expect(closeRealm).toHaveBeenCalledOnce();
});

test.each([
  [
    'init store failed: please open realm',
    () => {
      throw new Error('please open realm');
    },
  ],
  [
    'restore persisted store failed: disk',
    (onRestored: (error: unknown) => void) => onRestored(new Error('disk')),
  ],
])('a start that ends with "%s" tells the user and can be tried again', async (report, configure) => {
  const succeed = start.configure;
  start.configure = configure;
  await open();
  expect(ErrorReporter.captureMessage).toHaveBeenCalledExactlyOnceWith(report);
  expect(hideSplash).toHaveBeenCalled();
  expect(screen.queryByText(report.split(': ')[1] ?? '')).not.toBeNull();
  expect(bootstrap).not.toHaveBeenCalled();

  start.configure = succeed;
  await act(async () => screen.getByRole('button').click());
  await settle();
  expect(openRealm).toHaveBeenCalledTimes(2);
  expect(start.trees).toEqual(['store true']);
});

test('a page that another one replaces stores all its changes first', async () => {
  await open();
  storeAccessor.flush = vi.fn(async () => {});
  await start.stepBack();
  expect(storeAccessor.flush).toHaveBeenCalledOnce();
});

test('a second page opens no database before the user takes the app over', async () => {
  start.isFree = false;
  await open();
  expect(openRealm).not.toHaveBeenCalled();
  await act(async () => screen.getByRole('button', { name: 'Hier verwenden' }).click());
  await settle();
  expect(start.trees).toEqual(['store true']);
});
