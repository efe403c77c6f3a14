/*
 * Renders the real DatabaseGate and App around mocked platform, database and tree modules, and
 * checks the order in which a start, a restart, a failure and a takeover happen. The mocks share
 * one state object: tests set in it whether the instance is free and how startApp ends, and read
 * from it which trees were mounted and removed.
 */
import { act, render, screen } from '@testing-library/react';
import { useEffect } from 'react';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { loadDefaultTranslation } from '@/i18n/locales';
import { hideSplash } from '@/platform/splash';
import { openRealm } from '@/store/database/realm';
import { storeAccessor } from '@/store/storeAccessor';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { DatabaseGate } from './App';

/**
 * The factories of vi.mock run before the imports of this module, so the state that they use has
 * to be hoisted with them.
 */
const start = vi.hoisted(() => ({
  isFree: true,
  stepBack: async (): Promise<void> => {},
  run: vi.fn(),
  trees: [] as string[],
}));

vi.mock('@/base/device', () => ({ getDeviceLocale: () => 'de-DE' }));
vi.mock('@/base/errorReporter', () => ({
  ErrorReporter: { doNothing: () => {} },
  doNothing: () => {},
  captureException: vi.fn(),
}));
vi.mock('@/store/database/realm', () => ({ openRealm: vi.fn(async () => {}) }));
vi.mock('@/app/links/deepLinkRouter', () => ({ deepLinkRouter: { init: async () => {} } }));
vi.mock('@/app/start/startApp', () => ({ startApp: start.run }));
vi.mock('@/platform/splash', () => ({ hideSplash: vi.fn(async () => {}) }));
vi.mock('@/platform/singleInstance', () => ({
  claimInstance: async (stepBack: () => Promise<void>) => {
    // Keeps the callback that the gate hands over, so that a test can play the other page that
    // asks this one to step back.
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

/**
 * Between render and tree lie the claim, the database and startApp, all asynchronous; finishStart
 * then runs in a timer of its own. The waits let all of this end before a test looks.
 */
async function open() {
  render(<DatabaseGate />);
  await settle();
  await settle();
}

beforeAll(async () => {
  await loadDefaultTranslation('de-DE');
});
beforeEach(() => {
  vi.clearAllMocks();
  start.isFree = true;
  start.trees = [];
  start.run.mockResolvedValue({ name: 'store' });
});

test('a soft restart builds a new tree over the same store', async () => {
  await open();
  expect(start.trees).toEqual(['store true']);
  expect(hideSplash).toHaveBeenCalledOnce();

  act(() => NavigationService.restartApp());
  await settle();
  // The second tree gets false because finishStart has cleared isStartApp by then; startApp isn't
  // called again, as the store stays in the state of App.
  expect(start.trees).toEqual(['store true', 'gone', 'store false']);
  expect(start.run).toHaveBeenCalledOnce();
});

// The first root is still mounted when the second App mounts and sets it to restarting, which
// removes its tree. That happens before startApp gives the second one its store, hence 'gone' in
// the middle. The flag belongs to each App, so the new tree starts with true.
test('a root that the system builds anew takes the place of the last one', async () => {
  await open();
  await open();
  expect(start.trees).toEqual(['store true', 'gone', 'store true']);
});

test('a start that fails tells the user and can be tried again', async () => {
  // Only the first call fails; the retry falls back to the store set in beforeEach. The gate opens
  // the database once and the retry once more, which makes two calls.
  start.run.mockRejectedValueOnce(new Error('please open realm'));
  await open();
  expect(hideSplash).toHaveBeenCalled();
  expect(screen.queryByText('please open realm')).not.toBeNull();

  await act(async () => screen.getByRole('button').click());
  await settle();
  expect(openRealm).toHaveBeenCalledTimes(2);
  expect(start.trees).toEqual(['store true']);
});

test('a page that another one replaces stores all its changes first', async () => {
  await open();
  // The gate's callback looks up flush when it is called, so a replacement made after the start
  // still counts.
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
