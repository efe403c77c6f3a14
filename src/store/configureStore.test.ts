/*
 * Drives the real store through start, save, reset and failure, with key-value and secure storage
 * replaced by in-memory maps. A test seeds the maps, calls `start()`, dispatches, moves the fake
 * clock or reports an app state, and then reads back what was stored. The maps, the network list
 * and the app-state listener are shared by the tests, so they are emptied or replaced around each
 * one. Timing matters throughout: many checks depend on whether a write came synchronously, in a
 * promise job or after a timer.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { captureException } from '@/base/errorReporter';
import { eventBus } from '@/base/eventBus';
import { keyValueStorage } from '@/platform/keyValueStorage';
import { getRealm } from '@/store/database/realm';
import { LOCAL_DATA_TABLE } from '@/store/database/schemas';
import { openFreshRealm } from '@/store/database/testRealm';
import { getAndCreateNetworks } from '@/store/networks/networkStore';
import { STORAGE_REFUSED_EVENT } from '@/store/persistence/sliceWriter';
import { type AppStore, configureStore } from './configureStore';
import { storeAccessor } from './storeAccessor';

/**
 * Vitest lifts `vi.mock` calls above the imports, so whatever their factories close over has to be
 * created in `vi.hoisted`, or it would not exist yet when a mocked module loads.
 */
const { entries, secrets, appState, networks } = vi.hoisted(() => ({
  entries: new Map<string, string>(),
  secrets: new Map<string, string>(),
  appState: { change: (_state: string) => {} },
  networks: [] as object[],
}));

vi.mock('@/base/errorReporter', () => ({ addBreadcrumb: vi.fn(), captureException: vi.fn() }));
// This version is what the tests expect to find in `usedVersions` of the device slice.
vi.mock('@/base/device', () => ({ getVersion: () => '2.13.0' }));
vi.mock('@/i18n/locales', () => ({
  getDefaultLocale: () => 'en-US',
  getDefaultTranslation: () => ({ ok: 'OK' }),
  getDefaultDistributionInfo: (locale: string) => ({ locale }),
  getDefaultCurrency: () => 'USD',
}));
vi.mock('@/base/caip2', () => ({ genAccountId: vi.fn() }));
vi.mock('@/store/networks/selectNetwork', () => ({ selectNetworkByWallet: vi.fn() }));
// `getNetworksDb` hands out the shared array, which `beforeEach` empties. With length 0,
// `loadInitialState` takes its other branch and asks `getAndCreateNetworks`, hence the 'built-in'
// network in the results.
vi.mock('@/store/networks/networkStore', () => ({
  getNetworksDb: () => networks,
  getAndCreateNetworks: vi.fn(async () => [{ id: 'built-in' }]),
}));
vi.mock('@/store/wallets/walletSelectors', () => ({ selectCurrentWallet: vi.fn() }));
vi.mock('@/store/tokens/tokenSelectors', () => ({ genTokenKey: vi.fn() }));
vi.mock('@/store/transactions/txSelectors', () => ({ selectTxsByWalletId: () => [] }));
vi.mock('@/platform/appState', () => ({
  // Just the latest listener is kept, so after a second `start()` in one test `appState.change`
  // reaches the newer store alone.
  onAppStateChange: (listener: (state: string) => void) => {
    appState.change = listener;
  },
}));
vi.mock('@/platform/secureStorage', () => ({
  secureStorage: {
    getItem: async (key: string) => secrets.get(key) ?? null,
    setItem: async (key: string, value: string) => void secrets.set(key, value),
    removeItem: async (key: string) => void secrets.delete(key),
  },
}));
vi.mock('@/platform/keyValueStorage', () => ({
  keyValueStorage: {
    setItem: async (key: string, value: string) => void entries.set(key, value),
    multiSet: vi.fn(async (pairs: [string, string][]) => {
      // Nothing is awaited here, so the pairs are in the map before the call returns its promise.
      // Tests that read `stored` directly after `appState.change` depend on that.
      for (const [key, value] of pairs) entries.set(key, value);
    }),
    getAllKeys: async () => [...entries.keys()],
    multiGet: vi.fn(async (keys: string[]) => keys.map((key) => [key, entries.get(key) ?? null])),
    multiRemove: async (keys: string[]) => {
      for (const key of keys) entries.delete(key);
    },
  },
}));

/**
 * Must run before `start()` to have an effect on the restored state. The value is stored as JSON
 * text under the slice's prefixed key.
 */
const put = (slice: string, value: unknown) => entries.set(`reduxPersist:${slice}`, JSON.stringify(value));
/**
 * A missing entry is parsed from 'null' and gives null, so reading a field of a slice that was not
 * written fails the test.
 */
const stored = (slice: string) => JSON.parse(entries.get(`reduxPersist:${slice}`) ?? 'null');

const start = () =>
  new Promise<AppStore>((resolve, reject) => {
    // `configureStore` resolves with the store before the stored slices are in it, so the helper
    // waits for the callback instead. The `catch` covers errors thrown earlier, while the initial
    // state is loaded, when no callback comes.
    configureStore((error, store) => (store ? resolve(store) : reject(error))).catch(reject);
  });

beforeEach(async () => {
  await openFreshRealm();
  entries.clear();
  secrets.clear();
  networks.length = 0;
  // Forgets recorded calls but keeps the implementations given to `vi.fn`, so `multiSet` and
  // `multiGet` go on working on the map.
  vi.clearAllMocks();
  // Comes after the database is opened, which thus runs on real timers. `queueMicrotask` is not in
  // the list and stays real; `configureStore` reports through it, so `start()` can settle without
  // moving the clock.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date', 'performance'] });
});

afterEach(() => {
  // Lets go of this test's store, so that no later app state can make it write into the shared
  // maps.
  appState.change = () => {};
  vi.useRealTimers();
});

test('a first start holds the chains, built-in networks and LocalData, and stores every slice', async () => {
  // Written before the start because `loadInitialState` reads the local data while building the
  // state. The row holds the JSON text 'true', the state the boolean.
  getRealm().write(() => getRealm().create(LOCAL_DATA_TABLE, { key: 'isDev', data: 'true' }));
  const store = await start();
  const { db, network, localData } = store.getState();
  expect(db.Chain.items).toHaveLength(12);
  expect(network.networks).toEqual([{ id: 'built-in' }]);
  expect(localData).toEqual({ isDev: true });
  expect(storeAccessor.getState()).toBe(store.getState());

  await vi.advanceTimersByTimeAsync(1000);
  expect(stored('device').usedVersions).toEqual(['2.13.0']);
  // `network`, `localData`, `dapp` and `transactionQueue` are parts of the state but missing from
  // this list: they get no entry under the prefix.
  expect([...entries.keys()].map((key) => key.split(':')[1]).sort()).toEqual(
    'assetToken chain db device exchangePair identity instantExRecords quandrel tx wallet'.split(' '),
  );
});

test('stored slices overlay the initial ones field by field', async () => {
  const wallets = { items: ['w'], itemsById: { w: { id: 'w', name: 'Savings' } }, meta: {} };
  put('db', { Wallet: wallets });
  put('device', { settings: { currency: 'EUR' }, authTokenTimestamp: 5 });
  put('identity', null);
  put('dapp', { recentDapps: [{ id: 'old' }] });
  secrets.set('authToken', 'secret');
  const { db, device, identity, dapp } = (await start()).getState();
  expect(db.Wallet).toEqual(wallets);
  // The stored db held just the Wallet table, so the Chain table keeps the rows it was built with.
  expect(db.Chain.items).toHaveLength(12);
  expect(device).toMatchObject({
    settings: { currency: 'EUR' },
    usedVersions: ['2.13.0'],
    authToken: 'secret',
    authTokenTimestamp: 5,
  });
  // The overlay goes one level deep: the stored `settings` object replaces the initial one whole,
  // and a locale it lacks is not filled in.
  expect(device.settings.locale).toBeUndefined();
  // A slice stored as null leaves the initial values in place, and the stored `dapp` entry has no
  // influence on the state.
  expect([identity.identifier, dapp.recentDapps]).toEqual(['', []]);
});

test('the login token lies in the secure storage alone, also one that was stored in the clear', async () => {
  put('device', { authToken: 'old' });
  const store = await start();
  expect(store.getState().device.authToken).toBe('old');
  await vi.advanceTimersByTimeAsync(1000);
  // The first save moves the token: it now lies in the secure map, and the rewritten device entry
  // no longer has the field.
  expect([secrets.get('authToken'), stored('device').authToken]).toEqual(['old', undefined]);

  store.dispatch({ type: 'UPDATE_AUTH_TOKEN', authToken: 'new' });
  await vi.advanceTimersByTimeAsync(100);
  expect([secrets.get('authToken'), stored('device').authToken]).toEqual(['new', undefined]);
  store.dispatch({ type: 'UPDATE_AUTH_TOKEN', authToken: null });
  await vi.advanceTimersByTimeAsync(100);
  // A null token removes the secure entry instead of storing an empty one.
  expect(secrets.size).toBe(0);
});

test('a failed read stops the start, and nothing is written', async () => {
  put('identity', { identifier: 'me' });
  vi.mocked(keyValueStorage.multiGet).mockRejectedValueOnce(new Error('locked'));
  await expect(start()).rejects.toThrow('locked');
  // `storeAccessor` is bound before the slices are restored, so even after the failed start there
  // is a store that takes actions. If it saved, its initial identity would replace the stored
  // 'me'.
  storeAccessor.dispatch({ type: 'SWITCH_CURRENT_WALLET', payload: 'w' });
  appState.change('background');
  await vi.advanceTimersByTimeAsync(2000);
  expect(keyValueStorage.multiSet).not.toHaveBeenCalled();
});

test('the text of a damaged entry is kept, and what the user does from then on lasts', async () => {
  // The text breaks off in the middle, so it cannot be parsed as JSON.
  entries.set('reduxPersist:wallet', '{"currentWalletId":"w');
  const store = await start();
  expect(captureException).toHaveBeenCalledOnce();
  store.dispatch({ type: 'SWITCH_CURRENT_WALLET', payload: 'other' });
  await vi.advanceTimersByTimeAsync(50);
  // Looks through the values, not under a given key: the damaged text has to survive somewhere,
  // while the wallet slice is written anew.
  expect([...entries.values()]).toContain('{"currentWalletId":"w');
  // A second store on the same map stands for the next launch and must read the new wallet id.
  expect((await start()).getState().wallet.currentWalletId).toBe('other');
});

test('a row or table that is missing locks no other', async () => {
  // The list names 'gone', which has no row, and the Contact table is null. The first id is
  // dropped and the table becomes empty, while 'w' is kept.
  put('db', { Wallet: { items: ['gone', 'w'], itemsById: { w: { id: 'w' } }, meta: {} }, Contact: null });
  const { db } = (await start()).getState();
  expect([db.Wallet.items, db.Contact.items]).toEqual([['w'], []]);
});

test('a damaged id in a list hides no row, and a sound list stays as it is', async () => {
  const itemsById = { w: { id: 'w' }, v: { id: 'v' } };
  put('db', { Wallet: { items: ['w', 'V'], itemsById }, AssetToken: { items: ['v'], itemsById } });
  const { db } = (await start()).getState();
  // In Wallet, 'V' names no row, so it is dropped and the unlisted row 'v' is added at the end. In
  // AssetToken each listed id has its row, so the list is left alone, although 'w' is not in it.
  expect([db.Wallet.items, db.AssetToken.items]).toEqual([['w', 'v'], ['v']]);
});

test('damaged data cost themselves alone', async () => {
  // An untouched start supplies the initial values that the damaged fields are compared with
  // below.
  const first = (await start()).getState();
  put('device', {
    settings: { locale: 5, currency: 'EUR' },
    security: null,
    usedVersions: null,
    version: 'x',
  });
  put('wallet', { torvis: [null, { id: 't' }], eosPendingAccounts: {}, currentWalletId: 'w' });
  const itemsById = { w: { id: 'w' }, empty: {} };
  put('db', { Wallet: { items: ['empty', 'w'], itemsById, meta: {} } });
  const { db, device, wallet } = (await start()).getState();
  // Unlike a missing locale, one of the wrong type (5) is replaced by the initial value, and the
  // sound currency beside it stays.
  expect(device).toMatchObject({
    settings: { locale: first.device.settings.locale, currency: 'EUR' },
    security: first.device.security,
    version: first.device.version,
  });
  // A broken element costs itself and not its list: null goes, 't' stays. An object where a list
  // belongs becomes an empty list.
  expect(wallet).toMatchObject({ torvis: [{ id: 't' }], eosPendingAccounts: [], currentWalletId: 'w' });
  // The row 'empty' has no id of its own, so it leaves the list, and its key is noted in
  // `meta.lost`.
  expect([db.Wallet.items, db.Wallet.meta]).toEqual([['w'], { lost: ['empty'] }]);
});

/**
 * Gives one sorted array of slice names per `multiSet` call, so the nesting tells slices written
 * together from slices written in turn.
 */
const listWrites = () =>
  vi
    .mocked(keyValueStorage.multiSet)
    .mock.calls.map(([pairs]) => pairs.map(([key]) => key.split(':')[1]).sort());

test('what others can tell again is written one slice at a time, at once when the app is left', async () => {
  const store = await start();
  // Lets the writes that follow a start run out, so that after `mockClear` just those of the test
  // are counted.
  await vi.advanceTimersByTimeAsync(2000);
  vi.mocked(keyValueStorage.multiSet).mockClear();

  for (let count = 1; count <= 10; count++) {
    store.dispatch({ type: 'UPDATE_QUANDREL_RECENT_RECORDS', payload: count });
    store.dispatch({ type: 'UPDATE_WATCHLIST', payload: { list: [count] } });
  }
  store.dispatch({ type: 'CREATE_CHAIN', payload: { id: 'NEW' } });
  expect(listWrites()).toEqual([]);
  await vi.advanceTimersByTimeAsync(100);
  // Twenty-one dispatches have changed three slices, and after 100 ms a single one of them has
  // been written.
  expect(listWrites().flat()).toHaveLength(1);
  appState.change('inactive');
  // Checked without awaiting: leaving writes the two remaining slices inside the listener call.
  // Three names in all mean that each slice was written once, despite ten changes to two of them.
  expect(listWrites().flat().sort()).toEqual(['db', 'exchangePair', 'quandrel']);
  await vi.advanceTimersByTimeAsync(1000);
  // No timer left over from before writes a slice a second time.
  expect(listWrites().flat()).toHaveLength(3);
  expect(stored('quandrel').counts).toBe(10);
  expect(stored('db').Chain.items).toContain('NEW');
});

test('a new height is written with the next row, not by itself', async () => {
  const store = await start();
  await vi.advanceTimersByTimeAsync(2000);
  vi.mocked(keyValueStorage.multiSet).mockClear();
  const block = { 'eip155:1': { latest: 7 } };
  store.dispatch({ type: 'UPDATE_CHAIN', payload: { id: 'ETHEREUM', block } });
  await vi.advanceTimersByTimeAsync(5000);
  appState.change('background');
  // Neither five seconds nor leaving the app causes a write when a chain's `block` is all that
  // changed.
  expect(listWrites()).toEqual([]);
  store.dispatch({ type: 'CREATE_CONTACT', payload: { chainType: 'EOS', address: 'alice' } });
  await vi.advanceTimersByTimeAsync(0);
  // The contact causes the db to be written, and the block height held in memory goes along with
  // it.
  expect(stored('db').Chain.itemsById.ETHEREUM.block).toEqual(block);
});

test('what the user has made is stored at once and together', async () => {
  const store = await start();
  await vi.advanceTimersByTimeAsync(2000);
  vi.mocked(keyValueStorage.multiSet).mockClear();
  store.dispatch({ type: 'UPDATE_IDENTITY', payload: { name: 'me' } });
  store.dispatch({ type: 'CREATE_WALLET', payload: { chainType: 'EOS', address: 'alice' } });
  store.dispatch({ type: 'SWITCH_CURRENT_WALLET', payload: 'w' });
  await vi.advanceTimersByTimeAsync(0);
  // One inner array means one `multiSet` call for the three slices. Advancing by 0 ms shows that
  // no delay is involved.
  expect(listWrites()).toEqual([['db', 'identity', 'wallet']]);
});

test('leaving the app overtakes a large db that is being turned into text', async () => {
  const store = await start();
  await vi.advanceTimersByTimeAsync(2000);
  let now = 0;
  // Each reading is 5 ms later than the last, so even this small db seems slow to turn into text.
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => {
    now += 5;
    return now;
  });
  store.dispatch({ type: 'CREATE_CHAIN', payload: { id: 'ONE' } });
  // The synchronous form runs due timers without giving promise jobs a turn, so work that awaits
  // is still unfinished when 'TWO' is created and the app is left.
  vi.advanceTimersByTime(100);
  store.dispatch({ type: 'CREATE_CHAIN', payload: { id: 'TWO' } });
  appState.change('background');
  // Gives the overtaken work time to finish. Its older text, without 'TWO', must not end up as the
  // last one stored.
  await vi.advanceTimersByTimeAsync(2000);
  clock.mockRestore();
  expect(stored('db').Chain.items).toContain('TWO');
});

test('a db that took long to write rests before the next time', async () => {
  const store = await start();
  await vi.advanceTimersByTimeAsync(2000);
  let now = performance.now();
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => {
    now += 5;
    return now;
  });
  store.dispatch({ type: 'CREATE_CHAIN', payload: { id: 'ONE' } });
  await vi.advanceTimersByTimeAsync(2000);
  // The clock now stands still. Timers go on firing, but by `performance.now` no time passes since
  // the slow write.
  clock.mockImplementation(() => now);
  store.dispatch({ type: 'CREATE_CHAIN', payload: { id: 'TWO' } });
  store.dispatch({ type: 'UPDATE_QUANDREL_RECENT_RECORDS', payload: 5 });
  await vi.advanceTimersByTimeAsync(2000);
  // The db still ends with 'ONE' because it is resting, while the other slice has been written:
  // the rest holds back the db alone.
  expect([stored('db').Chain.items.at(-1), stored('quandrel').counts]).toEqual(['ONE', 5]);
  // The rest is measured by `performance.now`: moving that on by 5000 ends it, even though the
  // date is set back to 0 right after.
  now += 5000;
  // Whatever the clock says meanwhile.
  vi.setSystemTime(0);
  await vi.advanceTimersByTimeAsync(200);
  clock.mockRestore();
  expect(stored('db').Chain.items.at(-1)).toBe('TWO');
});

test('a reset empties the database and returns every slice to its start before it resolves', async () => {
  // Seeds an entry that the store does not write itself, to see that a reset removes it as well.
  put('dapp', { recentDapps: [] });
  put('identity', { identifier: 'me' });
  secrets.set('authToken', 'secret');
  const store = await start();
  getRealm().write(() => getRealm().create(LOCAL_DATA_TABLE, { key: 'isDev', data: 'true' }));
  store.dispatch({ type: 'DB_LOCAL_DATA_SYNC_REDUCE', payload: { key: 'isDev', value: true } });
  store.dispatch({ type: 'CREATE_CHAIN', payload: { id: 'NEW' } });

  await storeAccessor.reset();
  const { localData, identity, network, db } = store.getState();
  // Back to 12 chains: 'NEW' is gone because the state is built again from `loadInitialState`, not
  // merged with the old one.
  expect([localData, identity.identifier, db.Chain.items.length]).toEqual([{}, '', 12]);
  expect(network.networks).toEqual([{ id: 'built-in' }]);
  expect(getRealm().objects(LOCAL_DATA_TABLE)).toHaveLength(0);
  // No timer is advanced after the reset, so the initial slices must already be stored when its
  // promise resolves.
  expect([stored('identity').identifier, stored('db').Chain.items.length]).toEqual(['', 12]);
  expect([entries.has('reduxPersist:dapp'), secrets.size]).toEqual([false, 0]);

  await storeAccessor.cleanStore();
  // In contrast to `reset`, `cleanStore` leaves no entries at all, not even initial ones.
  expect(entries.size).toBe(0);
});

test('an app that ends during a reset comes back without the old data', async () => {
  put('identity', { identifier: 'me' });
  put('theme', {});
  const store = await start();
  getRealm().write(() => getRealm().create(LOCAL_DATA_TABLE, { key: 'isDev', data: 'true' }));
  store.dispatch({ type: 'UPDATE_IDENTITY', payload: { name: 'changed' } });
  // Queued after `start()`, which calls the same function itself. The reset then hangs while
  // loading the initial state, as if the app ended there.
  vi.mocked(getAndCreateNetworks).mockReturnValueOnce(new Promise(() => {}));

  // A write of the old data is still on its way, and will be refused.
  vi.mocked(keyValueStorage.multiSet).mockImplementationOnce(async () => {
    await new Promise((resolve) => setTimeout(resolve, 100));
    throw new Error('disk full');
  });
  // Lets the identity write begin, so that it, and not a write of the reset, uses up the delayed
  // failure set up above.
  await vi.advanceTimersByTimeAsync(0);
  // Not awaited, because this reset cannot finish.
  void storeAccessor.reset();
  await vi.advanceTimersByTimeAsync(5000);
  store.dispatch({ type: 'UPDATE_IDENTITY', payload: { name: 'changed again' } });
  appState.change('background');
  await vi.advanceTimersByTimeAsync(2000);
  // Both stores are empty although the reset hangs: the old data are removed before the new state
  // is loaded, and neither the refused write nor later changes bring them back.
  expect([entries.size, getRealm().objects(LOCAL_DATA_TABLE).length]).toEqual([0, 0]);
});

test('what the device has refused is told of once and tried again by itself', async () => {
  const store = await start();
  await vi.advanceTimersByTimeAsync(2000);
  const tell = vi.fn();
  eventBus.on(STORAGE_REFUSED_EVENT, tell);
  const full = new Error('disk full');
  // Two refusals: the first meets the write caused by the dispatch, the second the one that
  // `flush` makes.
  vi.mocked(keyValueStorage.multiSet).mockRejectedValueOnce(full).mockRejectedValueOnce(full);
  store.dispatch({ type: 'UPDATE_IDENTITY', payload: { name: 'me' } });
  await vi.advanceTimersByTimeAsync(0);
  await expect(storeAccessor.flush()).rejects.toThrow('refuses');
  // Storage still has the initial empty name, and the event came once for both refusals.
  expect([stored('identity').name, tell.mock.calls.length]).toEqual(['', 1]);
  await vi.advanceTimersByTimeAsync(2000);
  eventBus.off(STORAGE_REFUSED_EVENT, tell);
  expect(stored('identity').name).toBe('me');
});

test('a slice that has no text holds back no other', async () => {
  const store = await start();
  const endless: Record<string, unknown> = {};
  // An object that contains itself makes `JSON.stringify` throw.
  endless.self = endless;
  store.dispatch({ type: 'UPDATE_QUANDREL_CONFIG', payload: endless });
  store.dispatch({ type: 'UPDATE_IDENTITY', payload: { name: 'me' } });
  await vi.advanceTimersByTimeAsync(0);
  expect(stored('identity').name).toBe('me');
  expect(captureException).toHaveBeenCalledOnce();
});

test('leaving the app waits for no earlier write', async () => {
  const store = await start();
  await vi.advanceTimersByTimeAsync(2000);
  // This write neither settles nor touches the map, so the value 1 is not stored.
  vi.mocked(keyValueStorage.multiSet).mockReturnValueOnce(new Promise(() => {}));
  store.dispatch({ type: 'UPDATE_QUANDREL_RECENT_RECORDS', payload: 1 });
  await vi.advanceTimersByTimeAsync(100);
  store.dispatch({ type: 'UPDATE_QUANDREL_RECENT_RECORDS', payload: 2 });
  appState.change('background');
  // Read directly after the listener call: a write queued behind the hanging one would not have
  // arrived.
  expect(stored('quandrel').counts).toBe(2);
});

test('what changes while the app is away is stored without a timer: those rest in the background', async () => {
  const store = await start();
  await vi.advanceTimersByTimeAsync(2000);
  appState.change('background');
  vi.mocked(keyValueStorage.multiSet).mockClear();
  store.dispatch({ type: 'CREATE_CHAIN', payload: { id: 'NEW' } });
  store.dispatch({ type: 'CREATE_CHAIN', payload: { id: 'NEWER' } });
  // Gives waiting promise jobs a turn without moving the fake clock, so a write that needed a
  // timer would not show up.
  await Promise.resolve();
  // The two dispatches share one write, which therefore holds 'NEWER' too.
  expect(listWrites()).toEqual([['db']]);
  expect(stored('db').Chain.items).toContain('NEWER');
});

test('sign tasks run one at a time, each started inside the dispatch that makes it the first', async () => {
  const store = await start();
  const log: string[] = [];
  const task = (name: string) => () => {
    // The logged length shows which state a task sees: "of 1" means that the reducer has finished
    // and the task is already in the queue.
    log.push(`${name} of ${storeAccessor.getState().transactionQueue.taskQueue.length}`);
  };
  const [first, second, third] = [task('first'), task('second'), task('third')];
  const add = (payload: () => void) => store.dispatch({ type: 'ADD_TASK', payload });
  const remove = (payload?: () => void) => store.dispatch({ type: 'REMOVE_TASK', payload });

  add(first);
  expect(log).toEqual(['first of 1']);
  add(second);
  add(third);
  remove(second);
  // Neither adding behind the first task nor removing a waiting one starts anything.
  expect(log).toHaveLength(1);
  remove(first);
  // Removing the head starts the next task. That is 'third', since 'second' was taken out while
  // waiting.
  expect(log).toEqual(['first of 1', 'third of 1']);
  store.dispatch({ type: 'RESET_QUEUE' });
  add(second);
  // 'third' went with the reset, so removing it must leave the queue alone and not start 'second'
  // again.
  remove(third);
  expect(store.getState().transactionQueue.taskQueue).toEqual([second]);
  remove();
  expect(log).toEqual(['first of 1', 'third of 1', 'second of 1']);
});

test('thunks get dispatch and getState, and reducers may read the last finished state', async () => {
  const store = await start();
  const answer = store.dispatch((dispatch, getState) => {
    dispatch({ type: 'SWITCH_CURRENT_WALLET', payload: 'w1' });
    return getState().wallet.currentWalletId;
  });
  expect(answer).toBe('w1');
  const payload = {
    // A getter calls `getState` at the moment the field is read, which lets this happen inside the
    // reducer. Redux's own `getState` throws there; the store answers with the state from before
    // the running action.
    get wethContractAddress() {
      return storeAccessor.getState().wallet.currentWalletId;
    },
  };
  store.dispatch({ type: 'UPDATE_QUANDREL_CONFIG', payload });
  expect(store.getState().quandrel.wethContractAddress).toBe('w1');
});
