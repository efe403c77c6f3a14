/*
 * Mounts the invisible services over a real store and a fresh database, then dispatches wallet and
 * network changes and checks what follows from them: the RPC client's address, the block tracker's
 * starts and stops, the native token records, the recent DApps and the install flags. Only the app
 * version and the block tracker are replaced; the tracker writes its calls to a shared list, where
 * their order can be checked.
 */
import { act, render } from '@testing-library/react';
import { Provider } from 'react-redux';
import { beforeEach, expect, test, vi } from 'vitest';
import { ethRpcClient } from '@/services/http/ethRpcClient';
import type { AppStore } from '@/store/configureStore';
import { initRecentDapps } from '@/store/dapps/dappTables';
import { openFreshRealm } from '@/store/database/testRealm';
import type { NetworkRecord } from '@/store/models/types';
import { createWallet, switchCurrentWallet, updateWallet } from '@/store/wallets/walletActions';
import { AppServices, TableSyncListeners } from './AppServices';
import { startStore } from './testStore';

const { calls } = vi.hoisted(() => ({ calls: [] as string[] }));

// The rest of the module stays real. The fixed version is what the install flag cases at the end
// compare with.
vi.mock('@/base/device', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  getVersion: () => '2.13.0',
}));
vi.mock('@/wallet/trackers/blockTracker', () => ({
  blockTracker: {
    start: ({ selectedRpc }: NetworkRecord) => void calls.push(`track ${selectedRpc}`),
    stop: () => void calls.push('stop'),
  },
}));

const ADDRESS = '0x00000000219ab540356cBB839Cbe05303d7705Fa';
/**
 * The id that createWallet gives this wallet: chain type and address, joined by a hyphen.
 */
const WALLET_ID = `ETHEREUM-${ADDRESS}`;

const network = (id: string, chainId: number, symbol: string) =>
  ({
    id,
    chainType: 'ETHEREUM',
    chainId,
    caip2: `eip155:${chainId}`,
    network: 'mainnet',
    selectedRpc: `https://${id}`,
    rpcUrlObjs: [{ url: `https://${id}` }, { url: `https://${id}/2` }],
    nativeCurrency: { symbol, decimals: 18 },
  }) as NetworkRecord;

const mainnet = network('mainnet', 1, 'ETH');
const polygon = network('polygon', 137, 'POL');

let store: AppStore;

const settle = () => act(() => new Promise((resolve) => setTimeout(resolve, 5)));

const start = () =>
  render(
    <Provider store={store}>
      <AppServices />
      <TableSyncListeners />
    </Provider>,
  );

beforeEach(async () => {
  await openFreshRealm();
  store = startStore([mainnet, polygon]);
  // Emptied in place, since the mocked tracker holds on to this same array.
  calls.length = 0;
});

test('clients, block tracker and native token follow the current network', async () => {
  start();
  // This address comes from the effect that runs once at the start. Without a current wallet there
  // is no current RPC address yet, so the tracker isn't started, and its log below begins with
  // polygon.
  expect(ethRpcClient.url).toBe('https://mainnet');
  act(() => {
    store.dispatch(
      createWallet({ wallet: { chainType: 'ETHEREUM', address: ADDRESS }, network: { id: 'polygon' } }),
    );
    store.dispatch(switchCurrentWallet(WALLET_ID));
  });
  expect(ethRpcClient.url).toBe('https://polygon');
  const tokens = () => Object.values(store.getState().db.AssetToken.itemsById);
  expect(tokens()).toMatchObject([{ symbol: 'POL', chainId: 137, isMain: true, walletAddress: ADDRESS }]);

  const changed = {
    ...polygon,
    selectedRpc: 'https://polygon/2',
    nativeCurrency: { symbol: 'POL', decimals: 18 },
  };
  // Only the RPC address differs, the network id and symbol don't: the tracker is stopped and
  // started anew, while the token record stays the only one.
  act(() => void store.dispatch({ type: 'UPSERT_NETWORKS', payload: [changed] }));
  expect(tokens()).toMatchObject([{ symbol: 'POL' }]);

  // The wallet's new network id changes the key that the token effect follows. No main token is
  // found for the wallet there, so ETH is added and the POL record remains.
  act(() => void store.dispatch(updateWallet({ id: WALLET_ID, networkConfig: { currentId: 'mainnet' } })));
  expect(tokens().map(({ symbol }) => symbol)).toEqual(['POL', 'ETH']);
  expect(calls.filter((call) => /track|stop/.test(call))).toEqual([
    'track https://polygon',
    'stop',
    'track https://polygon/2',
    'stop',
    'track https://mainnet',
  ]);
});

// Neither wallet is made the current one. Their coins can only come from the effect that goes
// through all wallets when the services mount.
test('wallets that were never opened have their coin, too', () => {
  const wallets = [ADDRESS, `0x${'1'.repeat(40)}`].map((address) => ({
    wallet: { chainType: 'ETHEREUM' as const, address },
    network: { id: 'polygon' },
  }));
  act(() => void store.dispatch(createWallet(wallets)));
  start();
  const { itemsById } = store.getState().db.AssetToken;
  expect(Object.values(itemsById)).toMatchObject(
    wallets.map(({ wallet }) => ({ symbol: 'POL', walletAddress: wallet.address })),
  );
});

test('a restart of the tree hears of DApps once', async () => {
  // Unmounting removes the listeners from the database, which itself stays open; the second mount
  // adds its own set.
  start().unmount();
  await settle();
  start();
  await settle();

  // Written only after the second mount, so the rows have to arrive through its listeners. These
  // sort by time, latest first: time 2 comes before time 1.
  initRecentDapps([
    { id: '1', time: 1 },
    { id: '2', time: 2 },
  ]);
  await settle();
  expect(store.getState().dapp.recentDapps.map(({ id }) => id)).toEqual(['2', '1']);
});

// There are no wallets here, so the first used version decides. If it equals 2.13.0, nothing is
// dispatched. With 2.12.0 the flag turns false, and 2.13.0 is appended because the last entry
// differs from it.
test.each([
  ['a fresh installation stays new', ['2.13.0'], [true, ['2.13.0']]],
  ['an updated one does not, and remembers the version', ['2.12.0'], [false, ['2.12.0', '2.13.0']]],
])('%s', (_, usedVersions, expected) => {
  const { device } = store.getState();
  // Set before the mount, because the install flags are decided by an effect that runs only once.
  Object.assign(device, { usedVersions });
  start();
  const { isNewInstalled, usedVersions: versions } = store.getState().device;
  expect([isNewInstalled, versions]).toEqual(expected);
});
