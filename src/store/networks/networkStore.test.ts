import { beforeEach, describe, expect, test, vi } from 'vitest';
import { captureException } from '@/base/errorReporter';
import { mergeRemoteNetwork } from '@/chains/networks/remoteMerge';
import { startNetworkStore } from '@/chains/networks/testStore';
import { getRealm } from '@/store/database/realm';
import { openFreshRealm } from '@/store/database/testRealm';
import type { NetworkRecord } from '@/store/models/types';
import {
  selectAllNetworks,
  selectDefaultNetworkByChain,
  selectDefaultNetworkByEnv,
  selectNetworkById,
  selectNetworksByCaip2,
} from '@/store/networks/networkSelectors';
import { dispatch } from '@/store/storeAccessor';
import { networks } from './builtIn';
import { diagnoseNetwork } from './diagnosis';
import {
  createNetwork,
  deleteNetwork,
  getAndCreateNetworks,
  getNetworksDb,
  updateNetwork,
} from './networkStore';
import {
  selectNetworkByWallet,
  withFallbackByWallet,
  withFallbackFromNetworksByWallet,
} from './selectNetwork';

const { settings } = vi.hoisted(() => ({ settings: { env: 'PRODUCTION' } }));

vi.mock('@/base/errorReporter', () => ({ addBreadcrumb: vi.fn(), captureException: vi.fn() }));
vi.mock('@/store/localData/globalSelectors', () => ({ selectEnv: () => settings.env }));
vi.mock('@/services/http/client', () => ({ get: vi.fn() }));
vi.mock('@/services/http/hosts', () => ({ getWalletHost: vi.fn() }));
vi.mock('@/store/wallets/walletActions', () => ({ updateWallet: vi.fn() }));

const custom = (fields: Partial<NetworkRecord> = {}) => ({
  ...(networks[0] as (typeof networks)[number]),
  chainId: 1337,
  caip2: 'eip155:1337',
  isSystem: false,
  rpcUrlObjs: [],
  customRpcUrlObjs: [{ url: 'https://mine.example' }],
  ...fields,
});

beforeEach(async () => {
  settings.env = 'PRODUCTION';
  await openFreshRealm();
  startNetworkStore({ networks: await getAndCreateNetworks() });
  vi.clearAllMocks();
});

describe('the stored networks', () => {
  test('begin with the built-in ones, written once and all usable', async () => {
    const created = selectAllNetworks();
    expect(created).toHaveLength(43);
    expect(
      created.every((network) => diagnoseNetwork(network) && network.isSystem && network.isVisible),
    ).toBe(true);
    expect(new Set(created.map(({ id }) => id)).size).toBe(43);
    expect(selectNetworksByCaip2('eip155:137')?.chainId).toBe(137);
    expect(selectNetworksByCaip2('ckb:10639e0895502b5688a6be8cf69460d7')).toMatchObject({
      chainType: 'NERVOS',
      chainId: '10639e0895502b5688a6be8cf69460d7',
    });
    expect(getNetworksDb()).toEqual(created);
    expect(await getAndCreateNetworks()).toEqual(created);
  });

  test('stay untouched when they cannot be read: the app works with the built-in ones', async () => {
    const before = getNetworksDb();
    const reading = vi.spyOn(getRealm(), 'objects').mockImplementation(() => {
      throw new Error('disk');
    });
    expect(getNetworksDb()).toEqual([]);
    const standIns = await getAndCreateNetworks();
    expect(standIns.map(({ caip2 }) => caip2)).toEqual(networks.map(({ caip2 }) => caip2));
    const actions = startNetworkStore({ networks: standIns });
    mergeRemoteNetwork(networks.slice(0, 3));
    expect(actions).toEqual([]);

    reading.mockRestore();
    expect(getNetworksDb()).toEqual(before);
  });

  test('change in the database first and reach the store as they were written', () => {
    const actions = startNetworkStore({ networks: getNetworksDb() });
    dispatch(createNetwork([custom({ caip2: undefined }), custom({ nativeCurrency: undefined })]));
    const created = selectNetworksByCaip2('eip155:1337');
    expect(created).toMatchObject({ selectedRpc: 'https://mine.example', isVisible: true, chainId: 1337 });
    expect(selectAllNetworks()).toHaveLength(44);
    expect(captureException).toHaveBeenCalledOnce();

    const id = created?.id ?? '';
    dispatch(updateNetwork({ id, chainName: 'Renamed' }));
    expect(selectNetworkById(id)).toEqual({ ...created, chainName: 'Renamed' });
    dispatch(updateNetwork({ id, chainName: 'Renamed' }));
    dispatch(updateNetwork([]));
    dispatch(deleteNetwork([id, 'unknown']));
    expect(selectNetworkById(id)).toEqual({});
    expect(actions.map(({ type }) => type)).toEqual([
      'UPSERT_NETWORKS',
      'UPSERT_NETWORKS',
      'DELTETE_NETWORKS',
    ]);
    expect(getNetworksDb()).toEqual(selectAllNetworks());
  });

  test('stay in the store when the database refuses the write', () => {
    vi.spyOn(getRealm(), 'write').mockImplementation(() => {
      throw new Error('disk');
    });
    const before = selectAllNetworks();
    dispatch(deleteNetwork(before.map(({ id }) => id)));
    dispatch(createNetwork(custom()));
    expect(selectAllNetworks()).toBe(before);
  });
});

test.each([
  ['BITCOIN', 'DEVELOPMENT', 'Bitcoin Testnet'],
  ['TRON', 'DEVELOPMENT', 'Tron'],
  ['ETHEREUM', 'DEVELOPMENT', 'Ethereum Goerli Testnet'],
  ['ETHEREUM', 'STAGING', 'Ethereum'],
] as const)('%s in %s starts on %s', (chainType, env, chainName) => {
  expect(selectDefaultNetworkByEnv(chainType, env)?.chainName).toBe(chainName);
  settings.env = env;
  expect(selectDefaultNetworkByEnv(chainType)?.chainName).toBe(chainName);
});

describe('the network of a wallet', () => {
  const walletOn = (currentId: string | null, chainType: 'ETHEREUM' | 'ETHEREUM2' | 'TRON' = 'ETHEREUM') => ({
    chainType,
    networkConfig: { currentId },
  });
  const polygonId = () => selectNetworksByCaip2('eip155:137')?.id ?? '';

  test('is the one it names while that can be used', () => {
    expect(selectNetworkByWallet(walletOn(polygonId()))).toBe(selectNetworksByCaip2('eip155:137'));
    expect(captureException).not.toHaveBeenCalled();
  });

  test('gives way to the default one when it cannot, with one report that holds no key of the user', () => {
    dispatch(
      updateNetwork({
        id: polygonId(),
        selectedRpc: 'https://user:pw@gone.example/v3/secret',
        customRpcUrlObjs: [{ url: 'https://mine.example/?key=secret' }],
      }),
    );
    for (const _call of [1, 2, 3]) {
      expect(selectNetworkByWallet(walletOn(polygonId())).chainName).toBe('Ethereum');
    }
    expect(captureException).toHaveBeenCalledOnce();
    const [error, options] = vi.mocked(captureException).mock.calls[0] ?? [];
    const report = `${(error as Error).message} ${JSON.stringify(options)}`;
    expect(report).toContain('https://mine.example');
    expect(report).not.toMatch(/secret|pw/);
  });

  test('is the default one for a network that has vanished', () => {
    expect(selectNetworkByWallet(walletOn('gone')).chainName).toBe('Ethereum');
    expect(selectNetworkByWallet(walletOn(null, 'ETHEREUM2')).chainName).toBe('Ethereum');
    expect(selectNetworkByWallet(undefined)).toEqual({});
    expect(withFallbackByWallet(undefined, undefined, { chainType: 'ETHEREUM' }).chainName).toBe('Ethereum');
  });

  test('moves to a mainnet of its chain when there is one', () => {
    const goerli = selectDefaultNetworkByChain('ETHEREUM', 'testnet') as NetworkRecord;
    const all = [goerli, ...selectAllNetworks()];
    expect(withFallbackFromNetworksByWallet({ chainType: 'ETHEREUM2' }, all).chainName).toBe('Ethereum');
    expect(withFallbackFromNetworksByWallet({ chainType: 'ETHEREUM' }, [goerli])).toBe(goerli);
    expect(() => withFallbackFromNetworksByWallet({ chainType: 'TRON' }, [goerli])).toThrow(
      'Cannot find the network with chainType: TRON',
    );
  });
});
