/*
 * Checks the move from the old key-value entries to the database, on a fresh realm for each test.
 * The key-value storage is a Map named entries, which put fills with what an older version would
 * have left. One call of init stands for one start of the app, so tests of an interrupted or
 * repeated migration call it twice and change the state in between. What is meant for the store is
 * read from networkMigrationBuffer, since no store exists here.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { captureException } from '@/base/errorReporter';
import { initRecentDapps } from '@/store/dapps/dappTables';
import { getRealm } from '@/store/database/realm';
import { LOCAL_DATA_TABLE, NOTIFICATIONS_TABLE_NAME, RECENT_DAPP_TABLE } from '@/store/database/schemas';
import { openFreshRealm } from '@/store/database/testRealm';
import { networkThemeDb } from '@/store/localData/configStates';
import { dappApproveCacheDb, dappsDb } from '@/store/localData/dappStates';
import { tipsDb, zksyncTokensDb } from '@/store/localData/featureRecords';
import { exploreVisitedDb, globalEnvDb, globalIsDevDb } from '@/store/localData/globalStates';
import type { NetworkRecord } from '@/store/models/types';
import { getNetworksDb } from '@/store/networks/networkStore';
import { init } from './migration';
import { networkMigrationBuffer } from './networkMigration';

/**
 * Hoisted because vi.mock factories are lifted above the imports and may use only what is created
 * as early.
 */
const entries = vi.hoisted(() => new Map<string, string>());

vi.mock('@/base/errorReporter', () => ({ addBreadcrumb: vi.fn(), captureException: vi.fn() }));
// getItem is a mock function so that a test can let the reading of one key fail.
vi.mock('@/platform/keyValueStorage', () => ({
  keyValueStorage: {
    getItem: vi.fn(async (key: string) => entries.get(key) ?? null),
    setItem: async (key: string, value: string) => void entries.set(key, value),
  },
}));

/**
 * Writes a slice the way it was persisted: put('tips', { iex: 1 }) stores the text {"iex":1} under
 * reduxPersist:tips.
 */
const put = (slice: string, value: unknown) => entries.set(`reduxPersist:${slice}`, JSON.stringify(value));

/**
 * Builds the old table form: [{ id: 7 }] becomes items [7] and itemsById { 7: { id: 7 } }.
 */
const table = (rows: { id: string | number }[]) => ({
  items: rows.map(({ id }) => id),
  itemsById: Object.fromEntries(rows.map((row) => [row.id, row])),
});

/**
 * Reads the row itself, where the count is text, hence '3' for three stages. It is undefined as
 * long as no stage has finished.
 */
const finishedStages = () =>
  getRealm().objectForPrimaryKey<{ data: string }>(LOCAL_DATA_TABLE, 'migrateRedux2RealmVersion')?.data;

beforeEach(async () => {
  await openFreshRealm();
  entries.clear();
  // The buffer belongs to a module that lives through all tests of the file, so wallets left by
  // one would show up in the next.
  networkMigrationBuffer.wallets = [];
  networkMigrationBuffer.migratedData = [];
  // Forgets the recorded calls but keeps the implementations, so a test that replaces getItem has
  // to put a working one back.
  vi.clearAllMocks();
});

// Without a db entry init returns before the first stage. At the second start the app has written
// such an entry itself, so the stages do run, and they must find nothing that overwrites the
// user's data.
test('a fresh installation writes nothing at its first start and keeps its data at the second', async () => {
  await init();
  expect(getRealm().objects(LOCAL_DATA_TABLE)).toHaveLength(0);

  put('db', { Wallet: table([]) });
  initRecentDapps([{ id: '1', name: 'mine' }]);
  dappApproveCacheDb.upsert({ 'dapp.example': true });
  await init();
  expect(finishedStages()).toBe('3');
  expect(getRealm().objects(RECENT_DAPP_TABLE)).toHaveLength(1);
  // One row is the count of finished stages, the other the consent given above.
  expect(getRealm().objects(LOCAL_DATA_TABLE)).toHaveLength(2);
  expect(getNetworksDb()).toEqual([]);
});

describe('after an upgrade', () => {
  // Runs after the outer beforeEach, so these entries are not cleared again before the test.
  beforeEach(() => {
    put('db', {
      Dapp: table([{ id: 7 }]),
      Notification: table([{ id: 'n', category: 'Transfer', timestamp: 1, isRead: true } as { id: string }]),
    });
    put('theme', { networkTheme: { ETHEREUM_1: '#fff' } });
    put('tips', { iex: 1 });
    // A list stands where a record is expected; the test below wants it to come out as an empty
    // record.
    put('layer2', { zksyncTokens: ['a list'] });
    put('dapp', { approveCache: { 'dapp.example': true }, recentDapps: [{ id: 5, name: 'Swap', time: 2 }] });
    put('global', { env: 'STAGING', isDev: false, exploreVisited: true, diffTime: 'unknown' });
  });

  test('settings, DApps and notifications are in the database', async () => {
    await init();
    expect(networkThemeDb.get()).toEqual({ ETHEREUM_1: '#fff' });
    expect(tipsDb.get()).toEqual({ iex: 1 });
    expect(zksyncTokensDb.get()).toEqual({});
    expect(dappsDb.get()).toEqual([{ id: 7 }]);
    // The old id was the number 5, while the table holds it as text.
    expect(getRealm().objects(RECENT_DAPP_TABLE)).toMatchObject([{ id: '5', name: 'Swap' }]);
    expect(getRealm().objects(NOTIFICATIONS_TABLE_NAME)).toMatchObject([{ id: 'n', isRead: true }]);
    expect([globalEnvDb.get(), globalIsDevDb.getOrigin(), exploreVisitedDb.get()]).toEqual([
      'STAGING',
      false,
      true,
    ]);
    // init catches its own errors, so a failure shows here and not as a rejected promise.
    expect(captureException).not.toHaveBeenCalled();
  });

  test('an entry that cannot be parsed is reported and holds back no other', async () => {
    // JSON that is cut off in the middle. The run must go on past it and still finish all three
    // stages.
    entries.set('reduxPersist:theme', '{"networkTheme":');
    await init();
    expect(captureException).toHaveBeenCalledOnce();
    expect(tipsDb.get()).toEqual({ iex: 1 });
    expect(finishedStages()).toBe('3');
  });

  // The first run breaks off in the second stage. The user then withdraws the consent and opens
  // another DApp, and the second run must not bring back 'dapp.example' or the DApp with id 5.
  test('a run that failed is taken up again without undoing what the user did since', async () => {
    const { keyValueStorage } = await import('@/platform/keyValueStorage');
    vi.mocked(keyValueStorage.getItem).mockImplementation(async (key) => {
      if (key === 'reduxPersist:tips') throw new Error('disk');
      return entries.get(key) ?? null;
    });
    await init();
    // The first stage had been counted before the error; the second ended without its count.
    expect(finishedStages()).toBe('1');

    dappApproveCacheDb.upsert({});
    initRecentDapps([{ id: '6' }]);
    vi.mocked(keyValueStorage.getItem).mockImplementation(async (key) => entries.get(key) ?? null);
    await init();
    expect(finishedStages()).toBe('3');
    expect(tipsDb.get()).toEqual({ iex: 1 });
    expect(dappApproveCacheDb.get()).toEqual({});
    expect(getRealm().objects(RECENT_DAPP_TABLE)).toMatchObject([{ id: '6' }]);
  });
});

describe('networks of an older version', () => {
  // The id is also the host of the provider, so the URLs in the results tell which node they came
  // from.
  const node = (id: string, chainId: number, category: string, fields = {}) => ({
    id,
    chainId,
    category,
    chainType: 'ETHEREUM',
    network: id,
    primaryProvider: `https://${id}.example`,
    blockExplorer: 'https://explorer.example',
    symbol: 'ETH',
    ...fields,
  });
  const wallet = (id: string, chainType = 'ETHEREUM') => ({ id, chainType, address: id });

  const nodes = [
    node('main', 1, 'MAINNET'),
    node('one', 1, 'CUSTOM'),
    node('two', 1, 'CUSTOM'),
    node('own', 1337, 'EVM'),
    node('own2', 1337, 'EVM'),
  ];
  // Only 'a' has the chain type for which the first test selects a node; 'b' and 'c' show that
  // other chain types are not drawn along.
  const wallets = [wallet('a'), wallet('b', 'ETHEREUM2'), wallet('c', 'BITCOIN')];

  // The cast to a tuple of one is for the type checker alone and doesn't prove the length, so a
  // test that cares checks it separately.
  const byCaip2 = (caip2: string) =>
    getNetworksDb().filter((network) => network.caip2 === caip2) as [NetworkRecord];
  const urls = ([{ customRpcUrlObjs }]: [NetworkRecord]) => customRpcUrlObjs.map(({ url }) => url);
  // Pairs each buffered wallet with the caip2 of its network. An id that leads to no stored
  // network would give undefined.
  const homes = () =>
    networkMigrationBuffer.wallets.map(({ id, networkConfig }) => [
      id,
      getNetworksDb().find((network) => network.id === networkConfig.currentId)?.caip2,
    ]);

  test('keep every node of the user, and wallets stay on the network they used', async () => {
    put('db', { Node: table(nodes), Wallet: table(wallets) });
    put('node', { ETHEREUM: 'own' });
    put('network', { settings: { testnetEnabled: { ETHEREUM: true } } });
    await init();
    // The node 'main' is not among the custom URLs: of the three nodes with chain id 1 only the
    // two CUSTOM ones are.
    expect(urls(byCaip2('eip155:1'))).toEqual(['https://one.example', 'https://two.example']);
    expect(urls(byCaip2('eip155:1337'))).toEqual(['https://own.example', 'https://own2.example']);
    // Two nodes with the same chain id become one network with two URLs, and the selected node
    // 'own' decides its selectedRpc.
    expect(byCaip2('eip155:1337')).toHaveLength(1);
    expect(byCaip2('eip155:1337')[0].selectedRpc).toBe('https://own.example');
    expect(homes()).toEqual([
      ['a', 'eip155:1337'],
      ['b', 'eip155:1'],
      ['c', 'bip122:000000000019d6689c085ae165831e93'],
    ]);

    // The app ended before the store had them.
    const found = homes();
    networkMigrationBuffer.wallets = [];
    await init();
    expect(homes()).toEqual(found);
    // Stands for the store having saved the wallets. Until this call the third stage is not
    // counted, which is why the second init filled the buffer again.
    networkMigrationBuffer.onStored?.();
    expect(finishedStages()).toBe('3');
  });

  // The same nodes without a node entry: the network 1337 is left out, and wallet 'a' goes to
  // eip155:1.
  test('add nothing when no node was selected', async () => {
    put('db', { Node: table(nodes), Wallet: table(wallets) });
    await init();
    expect(byCaip2('eip155:1337')).toEqual([]);
    expect(homes()[0]).toEqual(['a', 'eip155:1']);
  });

  test('are not written twice when an earlier run failed after the app had made its own', async () => {
    put('db', { Node: table(nodes), Wallet: table([wallet('a')]) });
    put('node', { ETHEREUM: 'own' });
    await init();
    const networks = getNetworksDb();
    // A wallet that already has a network, as the app itself would have stored it.
    const settled = { ...wallet('a'), networkConfig: { currentId: byCaip2('eip155:1')[0].id } };
    put('db', { Node: table(nodes), Wallet: table([settled]) });
    // With the count at '2' the next init skips two stages and runs only the third, which must
    // neither add networks nor buffer the settled wallet.
    getRealm().write(() =>
      getRealm().create(LOCAL_DATA_TABLE, { key: 'migrateRedux2RealmVersion', data: '2' }, 'modified'),
    );
    networkMigrationBuffer.wallets = [];
    await init();
    expect(getNetworksDb()).toEqual(networks);
    expect(networkMigrationBuffer.wallets).toEqual([]);
  });
});
