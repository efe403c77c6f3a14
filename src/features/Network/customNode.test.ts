/*
 * Tests saveNetwork against a real store, a fresh in-memory IndexedDB and a local HTTP server that
 * plays the node. Before each test the database is seeded with a system mainnet and an own
 * network, and a form is prepared that would save successfully. The tests then change the form or
 * the node's answer and compare the returned record, the warnings and the stored networks. The
 * last one also covers wallets that use the edited network and a database write that fails.
 */
import { IDBFactory } from 'fake-indexeddb';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import { type Answer, startServer } from '@/services/http/testServer';
import { closeRealm, getRealm, openRealm } from '@/store/database/realm';
import type { NetworkRecord } from '@/store/models/types';
import { selectAllNetworks } from '@/store/networks/networkSelectors';
import { createNetworksDb, getNetworksDb } from '@/store/networks/networkStore';
import { dispatch } from '@/store/storeAccessor';
import { createWallet } from '@/store/wallets/walletActions';
import { selectAllWallets } from '@/store/wallets/walletSelectors';
import { type NetworkForm, saveNetwork, toForm } from './customNode';

/**
 * Collects the texts of warning toasts; hoisted because the mock factory below refers to it.
 */
const app = vi.hoisted(() => ({ warnings: [] as string[] }));

vi.mock('@/ui/modal/withModal', () => ({}));
vi.mock('@/chains/networks/rpcHealth', () => ({}));
vi.mock('@/ui/toast/Toast', () => ({
  Toast: { loading: () => {}, hide: () => {}, warning: (message: string) => app.warnings.push(message) },
}));

/**
 * A complete system mainnet record, in which the given fields replace the defaults one by one
 * without a deep merge.
 */
const makeNetwork = (fields: Partial<NetworkRecord>): NetworkRecord => ({
  id: 'mainnet',
  isSystem: true,
  isVisible: true,
  selectedRpc: 'https://ethereum.example',
  chainId: 1,
  chainName: 'Ethereum',
  network: 'mainnet',
  rpcUrls: [],
  rpcUrlObjs: [{ url: 'https://ethereum.example' }],
  customRpcUrlObjs: [],
  blockExplorers: [],
  nativeCurrency: { symbol: 'ETH', decimals: 18 },
  iconUrls: ['https://icons.example/eth.png'],
  caip2: 'eip155:1',
  category: 'Layer1',
  chainType: 'ETHEREUM',
  ...fields,
});

let node: Awaited<ReturnType<typeof startServer>>;
/**
 * The server reads this variable at each request, so a test can change the node's reply while the
 * server keeps running.
 */
let answer: Answer;
let own: NetworkRecord;
let form: NetworkForm;

const answerChainId = (result: unknown) => {
  answer = { body: { jsonrpc: '2.0', id: 1, result } };
};
/**
 * Reduces the store to id, chain id and name, enough to notice a network added, removed or
 * renumbered.
 */
const networksNow = () => selectAllNetworks().map(({ id, chainId, chainName }) => [id, chainId, chainName]);

beforeAll(async () => {
  node = await startServer(() => answer);
});
afterAll(() => node.stop());
beforeEach(async () => {
  app.warnings = [];
  // The old connection is closed before the global IndexedDB is replaced, and the new one opened
  // after it. In another order, data of the previous test could remain in use.
  closeRealm();
  globalThis.indexedDB = new IDBFactory();
  await openRealm();
  // Its selected URL is the test server, and the spare URL shows whether the whole list survives
  // an edit.
  own = makeNetwork({
    id: 'own',
    isSystem: false,
    chainId: 1337,
    caip2: 'eip155:1337',
    chainName: 'Mine',
    selectedRpc: node.url,
    rpcUrlObjs: [],
    customRpcUrlObjs: [{ url: node.url }, { url: 'https://spare.example' }],
    category: 'EVM',
  });
  const networks = [makeNetwork({}), own];
  // The same records go into the database and into the store, so both start out equal.
  createNetworksDb(networks);
  startStore(networks);
  // The path makes this URL differ from the one of the own network although the same server
  // answers. The chain id has spaces and an upper-case X to test the parsing: 0x38 is 3 * 16 + 8 =
  // 56.
  form = { ...toForm(), chainName: 'New', rpcUrl: `${node.url}/new`, chainId: ' 0X38 ' };
  answerChainId('0x38');
});

test('a new network has the typed chain, its own node and nothing of the main network around it', async () => {
  const customRpcUrlObjs = [{ url: form.rpcUrl }];
  const stored = await saveNetwork({ form, chainType: 'ETHEREUM', customRpcUrlObjs });
  expect(stored).toMatchObject({
    chainId: 56,
    caip2: 'eip155:56',
    isSystem: false,
    selectedRpc: form.rpcUrl,
    rpcUrlObjs: [],
    customRpcUrlObjs,
    iconUrls: [],
    category: 'EVM',
    nativeCurrency: { symbol: '', decimals: 18 },
  });
  // The two seeded networks and the new one.
  expect(getNetworksDb()).toHaveLength(3);
  expect(app.warnings).toEqual([]);
});

// Each row names the one warning expected, the form fields that differ and, where needed, the
// node's chain id. The first row also empties the name, yet the existing URL is what gets
// reported. 9007199254740993 is 2^53 + 1, which a JavaScript number cannot hold, so it is refused
// even though the node gives the same id. 0x539 is 1337, the id of the own network.
test.each<[warning: string, fields: () => Partial<NetworkForm>, chainId?: unknown]>([
  ['rpc_url_exists', () => ({ rpcUrl: own.selectedRpc, chainName: '' })],
  ['field_not_filled_correctly network', () => ({ chainName: ' ' })],
  ['field_not_filled_correctly rpc_url', () => ({ rpcUrl: 'ftp://node.example' })],
  ['field_not_filled_correctly block_explorer', () => ({ blockExplorerUrl: 'explorer.example' })],
  ['chain_id_not_match 0x38 1', () => ({}), '0x1'],
  ['fail_to_validate_chain_id', () => ({}), { hostile: true }],
  ['field_not_filled_correctly Chain Id', () => ({ chainId: '9007199254740993' }), '0x20000000000001'],
  ['custom_chain_id_node_exists', () => ({ chainId: '1337' }), '0x539'],
])('%s: nothing is stored', async (warning, getFields, chainId = '0x38') => {
  answerChainId(chainId);
  const before = networksNow();
  const given = { ...form, ...getFields() };
  const stored = await saveNetwork({ form: given, chainType: 'ETHEREUM', customRpcUrlObjs: [] });
  // Comparing the whole list also proves that no second warning followed.
  expect([stored, app.warnings]).toEqual([undefined, [warning]]);
  expect(networksNow()).toEqual(before);
});

test('wallets go with a network that gets another chain id, and its RPC URLs stay', async () => {
  // The wallet points to the own network, so the edit has a reference to carry along.
  dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address: `0x${'1'.repeat(40)}` }, network: own }));
  const submission = {
    form: { ...toForm(own), chainId: '56' },
    chainType: 'ETHEREUM',
    edited: own,
    customRpcUrlObjs: own.customRpcUrlObjs,
  } as const;

  // Makes the database refuse the write, to show that the wallet keeps its network when saving
  // fails.
  const write = vi.spyOn(getRealm(), 'write').mockImplementation(() => {
    throw new Error('disk full');
  });
  expect(await saveNetwork(submission)).toBeUndefined();
  expect(app.warnings).toEqual(['unexpected_error_occurred']);
  expect(selectAllWallets()[0]?.networkConfig.currentId).toBe('own');
  // The same submission is sent again below and needs the real write to succeed.
  write.mockRestore();

  const stored = await saveNetwork(submission);
  expect(stored).toMatchObject({ chainId: 56, customRpcUrlObjs: own.customRpcUrlObjs });
  expect(selectAllWallets()[0]?.networkConfig.currentId).toBe(stored?.id);
  // Still two networks: the edited record took the place of the old one and was not added beside
  // it.
  expect(networksNow()).toEqual([
    ['mainnet', 1, 'Ethereum'],
    [stored?.id, 56, 'Mine'],
  ]);
});
