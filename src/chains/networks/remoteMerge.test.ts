/*
 * Merges a wallet server's network list into a network store on a fresh database, then checks the
 * stored records and the dispatched actions. start fills database and store and returns the list
 * of actions; remote and stored build the two sides of a merge. Wallets live in a plain array that
 * the mocked selectors read, so a wallet's move shows up as an action but doesn't change the
 * array. The last test joins two records directly, without a store.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { decodeFromCAIP2 } from '@/base/caip2';
import { mergeRemoteNetwork } from '@/chains/networks/remoteMerge';
import type { RemoteNetwork } from '@/services/api/networks';
import { openFreshRealm } from '@/store/database/testRealm';
import { selectEnv } from '@/store/localData/globalSelectors';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { selectAllNetworks, selectMigratedData } from '@/store/networks/networkSelectors';
import { createNetworksDb, getNetworksDb } from '@/store/networks/networkStore';
import type { NetworkState } from '@/store/state';
import { merge2CustomNetwork, merge2SystemNetwork } from './remoteMerge';
import { startNetworkStore } from './testStore';

/**
 * Vitest runs the vi.mock factories before the imports, so the array they use must be hoisted too.
 * It has to be emptied in place, since the mocked selectors read this one array.
 */
const { wallets } = vi.hoisted(() => ({ wallets: [] as Partial<WalletRecord>[] }));

vi.mock('@/base/errorReporter', () => ({ addBreadcrumb: vi.fn(), captureException: vi.fn() }));
vi.mock('@/services/http/client', () => ({ get: vi.fn() }));
vi.mock('@/services/http/hosts', () => ({ getWalletHost: vi.fn() }));
vi.mock('@/store/localData/globalSelectors', { spy: true });
vi.mock('@/store/wallets/walletActions', () => ({
  updateWallet: (payload: object) => ({ type: 'UPDATE_WALLET', payload }),
}));
// The wallet added first is the current one, and its network is not dropped, so the order of
// walletOn calls matters.
vi.mock('@/store/wallets/walletSelectors', () => ({
  selectAllWallets: () => wallets,
  selectCurrentWallet: () => wallets[0],
}));

const ETHEREUM = 'eip155:1';
const GOERLI = 'eip155:5';
const POLYGON = 'eip155:137';
const BITCOIN = 'bip122:000000000019d6689c085ae165831e93';
const BITCOIN_TESTNET = 'bip122:000000000933ea01ad0ee984209779ba';

/**
 * Name and symbol are plainly made up, the id and X, so that a test can tell the server's words
 * from the names built into the app.
 */
const remote = (caip2: string, fields: Partial<RemoteNetwork> = {}): RemoteNetwork => ({
  chainName: caip2,
  chainType: decodeFromCAIP2(caip2)?.chainType ?? 'ETHEREUM',
  caip2,
  network: [GOERLI, BITCOIN_TESTNET].includes(caip2) ? 'testnet' : 'mainnet',
  category: 'EVM',
  rpcUrlObjs: [{ url: `https://system.example/${caip2}` }],
  blockExplorers: [],
  iconUrls: [],
  nativeCurrency: { symbol: 'X', decimals: 18 },
  ...fields,
});

/** A stored network, with its CAIP-2 id as id. */
const stored = (caip2: string, fields: Partial<NetworkRecord> = {}): NetworkRecord => ({
  ...remote(caip2),
  id: caip2,
  chainId: decodeFromCAIP2(caip2)?.chainId ?? 0,
  isSystem: true,
  isVisible: true,
  selectedRpc: `https://system.example/${caip2}`,
  rpcUrls: [],
  customRpcUrlObjs: [],
  ...fields,
});

/**
 * The database has to be filled first, because the store starts from what getNetworksDb returns.
 */
const start = (networks: NetworkRecord[], fields: Partial<NetworkState> = {}) => {
  createNetworksDb(networks);
  return startNetworkStore({ networks: getNetworksDb(), ...fields });
};

const walletOn = (currentId: string, chainType: WalletRecord['chainType'] = 'ETHEREUM') => {
  const wallet = {
    id: `w${wallets.length}`,
    chainType,
    networkConfig: { currentId, showAllTokenSwitch: true },
  };
  wallets.push(wallet);
  return wallet.id;
};

const ids = () => selectAllNetworks().map(({ id }) => id);
const find = (caip2: string) => selectAllNetworks().find((network) => network.caip2 === caip2);

beforeEach(async () => {
  wallets.length = 0;
  await openFreshRealm();
});

describe('a merge of the server list', () => {
  test('renews definitions and keeps what the user set', () => {
    const own = 'https://mine.example/key';
    const actions = start([
      stored(ETHEREUM, { customRpcUrlObjs: [{ url: own }], selectedRpc: own, isVisible: false }),
      stored(POLYGON, {
        isSystem: false,
        rpcUrlObjs: [],
        customRpcUrlObjs: [{ url: own }],
        selectedRpc: own,
      }),
      stored(GOERLI, { customRpcUrlObjs: [{ url: `${own}/` }], selectedRpc: `${own}/` }),
    ]);
    const selected = { selectedRpc: 'https://new.example' };
    // Positions in this list become the order field, 0 for Polygon and 1 for Ethereum, while the
    // stored sequence stays. The server's selectedRpc is not read. Goerli's own node differs from
    // a listed one only by the final slash, so it counts as the same and the listed spelling
    // replaces it.
    const list = [
      remote(POLYGON, { chainName: 'Polygon' }),
      remote(ETHEREUM, { rpcUrlObjs: [{ url: 'https://new.example' }], ...selected }),
      remote(GOERLI, { rpcUrlObjs: [{ url: 'https://new.example' }, { url: own }] }),
    ];
    mergeRemoteNetwork(list);

    expect(ids()).toEqual([ETHEREUM, POLYGON, GOERLI]);
    expect(find(ETHEREUM)).toMatchObject({
      selectedRpc: own,
      isVisible: false,
      order: 1,
      rpcUrlObjs: [{ url: 'https://new.example' }],
      customRpcUrlObjs: [{ url: own }],
    });
    expect(find(POLYGON)).toMatchObject({ isSystem: true, chainName: 'Polygon', selectedRpc: own, order: 0 });
    expect(find(GOERLI)).toMatchObject({ selectedRpc: own, customRpcUrlObjs: [] });
    expect(getNetworksDb()).toEqual(selectAllNetworks());

    actions.length = 0;
    mergeRemoteNetwork(list);
    expect(actions).toEqual([]);
  });

  test('can neither move a network to another chain nor take the place of one', () => {
    const tezos = 'tezos:NetXdQprcVkpaWU';
    start([stored(ETHEREUM), stored(GOERLI), stored(tezos)]);
    // The chain is taken from the CAIP-2 id, so the claimed TRON and chain 1 have no effect on
    // stored networks or on the new Polygon. The currencies expected below are the app's own.
    const lie = { chainId: 1, chainType: 'TRON', nativeCurrency: { symbol: 'ETH', decimals: 2 } } as const;
    mergeRemoteNetwork([
      remote(ETHEREUM),
      remote(GOERLI, { ...lie, id: ETHEREUM, selectedRpc: 'https://thief' } as never),
      remote(tezos, lie as never),
      remote(POLYGON, { ...lie, id: ETHEREUM } as never),
      remote('eip155:0x1', lie),
    ]);
    const nativeCurrency = { symbol: 'ETH', decimals: 18 };
    expect(find(GOERLI)).toMatchObject({ id: GOERLI, chainType: 'ETHEREUM', chainId: 5, nativeCurrency });
    expect(find(GOERLI)?.selectedRpc).toBe(`https://system.example/${GOERLI}`);
    expect(find(tezos)).toMatchObject({
      chainType: 'TEZOS',
      chainId: 'Tezos',
      nativeCurrency: { decimals: 6 },
    });
    expect(find(POLYGON)).toMatchObject({
      ...{ chainType: 'ETHEREUM', chainId: 137 },
      nativeCurrency: { symbol: 'POL', decimals: 18 },
    });
    expect(find(ETHEREUM)).toMatchObject({ id: ETHEREUM, chainId: 1 });
    // 0x1 is the number 1 in another spelling and would be a second Ethereum; an eip155 reference
    // must be decimal without a leading zero.
    expect(find('eip155:0x1')).toBeUndefined();
  });

  test('can not pass one network of the app off as another, and mends what was stored so', () => {
    const exchanged = [
      [
        ETHEREUM,
        {
          chainName: 'Ethereum Goerli Testnet',
          network: 'testnet',
          nativeCurrency: { symbol: 'USDX', decimals: 18 },
        },
      ],
      [GOERLI, { chainName: 'Ethereum', network: 'mainnet' }],
      [BITCOIN, { chainName: 'Bitcoin Testnet', network: 'testnet' }],
      ['eip155:123456', { chainName: 'New', network: 'testnet' }],
    ] as const;
    const read = () =>
      exchanged.map(([caip2]) => {
        const { chainName, network, nativeCurrency } = find(caip2) ?? {};
        return [chainName, network, nativeCurrency?.symbol];
      });
    // For ids that the app knows, its own names win. It doesn't know eip155:123456, so there the
    // server's New, testnet and X stand.
    const truth = [
      ['Ethereum', 'mainnet', 'ETH'],
      ['Ethereum Goerli Testnet', 'testnet', 'ETH'],
      ['Bitcoin', 'mainnet', 'BTC'],
      ['New', 'testnet', 'X'],
    ];
    const note = { caip2: ETHEREUM, name: 'Ethereum', source: 'CUSTOM', dest: 'EVM' };
    start(
      exchanged.map(([caip2, lie]) => stored(caip2, lie)),
      { migrated: [note] },
    );
    // No merge has run yet: wrong names in stored records are already put right by the time they
    // are read.
    expect(read()).toEqual(truth);
    const [moved, ...others] = exchanged.map(([caip2, lie]) => remote(caip2, lie));
    // Ethereum claims to be a testnet and changes its category from EVM to Layer1. If the claim
    // counted, the note's dest would become testnet; as the app says mainnet, it becomes Layer1.
    mergeRemoteNetwork([{ ...(moved as RemoteNetwork), category: 'Layer1' }, ...others]);
    expect(read()).toEqual(truth);
    expect(selectMigratedData()).toEqual([{ ...note, dest: 'Layer1' }]);
  });

  test('adds no second name for a chain', () => {
    // The long reference is 2^64 + 1, which cut to 64 bits would be chain 1, and it is refused as
    // no safe chain id. The app has no names for test:1. Both stay out even in development.
    const twins = [
      'test:1',
      'eip155:18446744073709551617',
      'fil:t',
      'tip174:0000000000000000de1aa88295e1fcf9',
    ];
    const list = [ETHEREUM, 'eip155:11155111', ...twins].map((caip2) => remote(caip2));
    start([stored(ETHEREUM)]);
    mergeRemoteNetwork(list);
    expect(selectAllNetworks().map(({ caip2 }) => caip2)).toEqual([ETHEREUM, 'eip155:11155111']);
    // Just the last two entries ask for the environment, once each, so two prepared answers cover
    // this merge.
    vi.mocked(selectEnv).mockReturnValueOnce('DEVELOPMENT').mockReturnValueOnce('DEVELOPMENT');
    mergeRemoteNetwork(list);
    expect(
      selectAllNetworks()
        .map(({ caip2 }) => caip2)
        .slice(2),
    ).toEqual(twins.slice(2));
  });

  test('passes over what it can not use and takes the rest', () => {
    const note = { caip2: ETHEREUM, name: 'Ethereum', source: 'TESTNET', dest: 'EVM' };
    start([stored(ETHEREUM), stored(GOERLI)], { migrated: [note] });
    const before = find(ETHEREUM);
    // Null and unknown values drop out, and the three RPC entries shrink to an empty list, for
    // which the stored one stays. Ethereum thus changes in its order only, while Polygon, which
    // isn't stored, has no node and isn't added.
    const broken = {
      chainName: null,
      network: 'moon',
      category: 'moon',
      rpcUrlObjs: [null, { url: 5 }, { url: 'javascript:1' }],
      blockExplorers: 'none',
      nativeCurrency: null,
    };
    mergeRemoteNetwork([
      remote(ETHEREUM, broken as never),
      remote(GOERLI, { iconUrls: ['https://new.example'] }),
      remote(POLYGON, broken as never),
    ]);
    expect(find(ETHEREUM)).toEqual({ ...before, order: 0 });
    expect(find(GOERLI)?.iconUrls).toEqual(['https://new.example']);
    expect(find(POLYGON)).toBeUndefined();
    expect(selectMigratedData()).toEqual([note]);
  });

  test('moves the wallets of a dropped network before it goes', () => {
    walletOn(ETHEREUM);
    const moved = walletOn(POLYGON);
    const vanished = walletOn('gone', 'ETHEREUM2');
    // Goerli comes first in the store, so a fallback that simply took the first network would show
    // up as a wrong currentId.
    const actions = start([stored(GOERLI), stored(ETHEREUM), stored(POLYGON)]);
    mergeRemoteNetwork([remote(GOERLI), remote(ETHEREUM)]);

    const networkConfig = { currentId: ETHEREUM, showAllTokenSwitch: true };
    // The moves must precede the deletion, so that no wallet is still on Polygon when it goes.
    // Updates of the listed networks don't matter here and are filtered out.
    expect(actions.filter(({ type }) => type !== 'UPSERT_NETWORKS')).toEqual([
      { type: 'UPDATE_WALLET', payload: { id: moved, networkConfig } },
      { type: 'UPDATE_WALLET', payload: { id: vanished, networkConfig } },
      { type: 'DELTETE_NETWORKS', payload: [POLYGON] },
    ]);
  });

  // In the second case the merge takes the user's node out of customRpcUrlObjs, because the list
  // has the same one; just the note in formerOwnDb still tells that the network was his.
  test.each([
    ['its own', 'https://mine.example'],
    ['one that the list has, too', 'https://system.example/eip155:1337'],
  ])('leaves a network that it drops to the user who has added it with a node of %s', (_, url) => {
    walletOn(ETHEREUM);
    const own = { customRpcUrlObjs: [{ url }], selectedRpc: url };
    start([stored(ETHEREUM), stored('eip155:1337', { ...own, isSystem: false }), stored(POLYGON)]);
    // After the first merge isSystem is true, so the second can't learn from it whose network this
    // was and has to carry the earlier note on.
    for (const _start of [1, 2]) {
      mergeRemoteNetwork([remote(ETHEREUM), remote('eip155:1337'), remote(POLYGON)]);
      expect(find('eip155:1337')?.isSystem).toBe(true);
    }
    mergeRemoteNetwork([remote(ETHEREUM)]);
    expect(ids()).toEqual([ETHEREUM, 'eip155:1337']);
    expect(find('eip155:1337')).toMatchObject({ selectedRpc: url, isSystem: false });
  });

  test('never drops the current network, a custom one, or the last of a chain type', () => {
    walletOn(POLYGON);
    // The single wallet makes Polygon current. Both Bitcoin networks are unlisted and would go
    // together; the fallback picks the mainnet as the one to keep, though the testnet is stored
    // first. Ethereum may go, since Polygon has the same chain type.
    start([
      stored(ETHEREUM),
      stored(POLYGON),
      stored('eip155:1337', { isSystem: false }),
      stored(BITCOIN_TESTNET),
      stored(BITCOIN),
      stored('tip174:00000000000000001ebf88508a03865c'),
    ]);
    mergeRemoteNetwork([remote(GOERLI)]);
    expect(ids().slice(0, 4)).toEqual([
      POLYGON,
      'eip155:1337',
      BITCOIN,
      'tip174:00000000000000001ebf88508a03865c',
    ]);
    expect(find(GOERLI)).toMatchObject({
      chainType: 'ETHEREUM',
      chainId: 5,
      isSystem: true,
      isVisible: true,
      selectedRpc: `https://system.example/${GOERLI}`,
      customRpcUrlObjs: [],
    });
  });

  test.each([
    ['nothing', undefined],
    ['no list', { error: 'busy' }],
    ['an empty list', []],
    ['entries without an id', [{ chainName: 'x' }, null]],
  ])('changes nothing for %s', (_name, answer) => {
    // The guard would try to move this wallet if it ran, so an empty action list shows that the
    // merge ended before it.
    walletOn('gone');
    const actions = start([stored(ETHEREUM), stored(POLYGON)]);
    mergeRemoteNetwork(answer as never);
    expect(actions).toEqual([]);
  });

  test('changes nothing when a wallet would be left without any network', () => {
    walletOn(ETHEREUM);
    walletOn(POLYGON);
    walletOn('gone', 'TRON');
    const actions = start([stored(ETHEREUM), stored(POLYGON)]);
    // Polygon's wallet could move to Ethereum, but the TRON wallet finds no network. All targets
    // are looked up before the first move is dispatched, so the error leaves everything as it was.
    expect(() => mergeRemoteNetwork([remote(ETHEREUM)])).toThrow('TRON');
    expect(actions).toEqual([]);
  });

  test('keeps the node of a network whose new definition names none', () => {
    start([stored(ETHEREUM)]);
    mergeRemoteNetwork([remote(ETHEREUM, { rpcUrlObjs: [] })]);
    expect(find(ETHEREUM)?.selectedRpc).toBe(`https://system.example/${ETHEREUM}`);
  });

  test('renews the notes about networks in another section', () => {
    const note = (caip2: string, source: string, dest: string) => ({ caip2, name: caip2, source, dest });
    const actions = start([stored(ETHEREUM), stored(POLYGON)], {
      migrated: [
        note(POLYGON, 'CUSTOM', 'EVM'),
        note(ETHEREUM, 'layer1', 'EVM'),
        note(GOERLI, 'TESTNET', 'testnet'),
      ],
    });
    // Ethereum's change from EVM to Layer1 sets off the renewal. Its note would now lead from
    // layer1 to Layer1, equal apart from case, and drops out. Goerli's note has equal ends too,
    // but notes with the source TESTNET stay.
    mergeRemoteNetwork([remote(POLYGON), remote(ETHEREUM, { category: 'Layer1' })]);
    expect(actions.slice(-2)).toEqual([
      {
        type: 'UPDATE_MIGRATED_DATA',
        payload: [note(POLYGON, 'CUSTOM', 'EVM'), note(GOERLI, 'TESTNET', 'testnet')],
      },
      { type: 'UPDATE_IS_NEW_MIGRATE', payload: true },
    ]);
  });
});

test('joining two records of one network loses none of the RPC URLs that the user added', () => {
  const urls = (...names: string[]) => names.map((url) => ({ url }));
  const one = stored(POLYGON, { id: 'one', customRpcUrlObjs: urls('https://a', 'https://b/') });
  const other = stored(POLYGON, { id: 'other', customRpcUrlObjs: urls('https://b', 'https://c') });
  // The two spellings of b are one node, and the second record's wins: the first contributes a
  // alone, then b and c follow.
  expect(merge2CustomNetwork(one, other)).toEqual({
    ...one,
    customRpcUrlObjs: urls('https://a', 'https://b', 'https://c'),
  });
  // Here the first record is the definition, so its id and its b with the slash win, and the
  // stored record adds just c.
  expect(merge2SystemNetwork(one, { ...other, isSystem: false })).toEqual({
    ...one,
    customRpcUrlObjs: urls('https://a', 'https://b/', 'https://c'),
  });
});
