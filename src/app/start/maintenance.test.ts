import { beforeEach, expect, test, vi } from 'vitest';
import { mergeDuplicateNetworks } from '@/app/start/duplicateNetworks';
import { captureException } from '@/base/errorReporter';
import { updateApproveCache } from '@/store/dapps/dappActions';
import { openFreshRealm } from '@/store/database/testRealm';
import { dappApproveCacheState } from '@/store/localData/dappStates';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { selectAllNetworks, selectMigratedData } from '@/store/networks/networkSelectors';
import { dispatch, storeAccessor } from '@/store/storeAccessor';
import { createTx } from '@/store/transactions/transactions';
import { selectAllTxs } from '@/store/transactions/txSelectors';
import { createWallet, updateWallet } from '@/store/wallets/walletActions';
import { selectAllWallets, selectWalletsByChain } from '@/store/wallets/walletSelectors';
import { selectChainById } from '@/wallet/trackers/chainRecords';
import { init } from './maintenance';
import { startStore } from './testStore';

const { getAccount, askServer } = vi.hoisted(() => ({
  getAccount: vi.fn(),
  askServer: vi.fn(),
}));

vi.mock('@/base/errorReporter', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  captureException: vi.fn(),
}));
vi.mock('@/chains/eos/accounts', () => ({ eosService: { getAccount }, checkEosPermissions: () => {} }));
vi.mock('@/services/http/client', () => ({ jsonrpc: { get: askServer } }));

const ADDRESS = '0x00000000219ab540356cBB839Cbe05303d7705Fa';

const network = (id: string, fields: Partial<NetworkRecord> = {}) =>
  ({
    id,
    chainType: 'ETHEREUM',
    chainId: 137,
    caip2: 'eip155:137',
    chainName: id,
    network: 'mainnet',
    category: 'EVM',
    isSystem: false,
    selectedRpc: `https://${id}`,
    rpcUrls: [],
    rpcUrlObjs: [],
    customRpcUrlObjs: [{ url: `https://${id}` }],
    blockExplorers: [],
    iconUrls: [],
    ...fields,
  }) as NetworkRecord;

const addWallet = (chainType: WalletRecord['chainType'], address: string, networkId: string) =>
  dispatch(createWallet({ wallet: { chainType, address }, network: { id: networkId } }));

const settle = () => new Promise((resolve) => setTimeout(resolve));

beforeEach(async () => {
  await openFreshRealm();
  vi.clearAllMocks();
  askServer.mockReset();
});

test('networks that share a CAIP-2 id become one, and their wallets stay on it', () => {
  const system = network('system', {
    isSystem: true,
    category: 'Layer2',
    rpcUrlObjs: [{ url: 'https://system' }],
    customRpcUrlObjs: [],
  });
  startStore([
    network('first'),
    network('second'),
    system,
    { ...system, id: 'twin', customRpcUrlObjs: [{ url: 'https://third' }] },
    network('other', { chainId: 1, caip2: 'eip155:1' }),
  ]);
  for (const [index, id] of ['first', 'second', 'system', 'other'].entries()) {
    addWallet('ETHEREUM', `0x${String(index).repeat(40)}`, id);
  }
  mergeDuplicateNetworks();
  expect(selectAllNetworks().map(({ id }) => id)).toEqual(['system', 'other']);
  expect(selectAllNetworks()[0]).toMatchObject({
    isSystem: true,
    customRpcUrlObjs: ['https://first', 'https://second', 'https://third'].map((url) => ({ url })),
  });
  expect(selectAllWallets().map(({ networkConfig }) => networkConfig.currentId)).toEqual([
    'system',
    'system',
    'system',
    'other',
  ]);
  expect(selectMigratedData()).toEqual([
    { caip2: 'eip155:137', name: 'first', source: 'EVM', dest: 'Layer2' },
  ]);
  expect(captureException).not.toHaveBeenCalled();
});

test('a wallet whose network was lost gets another of its chain, also without the server', () => {
  startStore([network('polygon'), network('eos', { chainType: 'EOS', caip2: 'eosio:1' })]);
  addWallet('ETHEREUM', ADDRESS, 'lost');
  addWallet('EOS', 'alice', 'eos');
  init();
  expect(selectAllWallets().map(({ networkConfig }) => networkConfig.currentId)).toEqual(['polygon', 'eos']);
});

test('an EOS wallet gets its public keys and keeps what changed during the look-up', async () => {
  startStore();
  addWallet('EOS', 'alice', 'eos');
  addWallet('EOS', 'bob', 'eos');
  const permission = (name: string, key: string) => ({ perm_name: name, required_auth: { keys: [{ key }] } });
  getAccount.mockImplementation(async (name: string) =>
    name === 'alice'
      ? { permissions: [permission('active', 'A'), permission('owner', 'O')] }
      : { permissions: [] },
  );
  init();
  const id = selectWalletsByChain('EOS')[0]?.id ?? '';
  dispatch(updateWallet({ id, name: 'renamed', networkConfig: { currentId: 'moved' } }));
  await settle();
  const [alice, bob] = selectWalletsByChain('EOS');
  expect(alice).toMatchObject({
    name: 'renamed',
    networkConfig: { currentId: 'moved' },
    publicKeys: ['O', 'A'],
  });
  expect(bob?.publicKeys).toBeUndefined();
});

test('pending sends take the present form unless the wallet server has them', async () => {
  startStore();
  const send = {
    chainType: 'ETHEREUM',
    chainId: 1,
    address: ADDRESS,
    direction: 'SEND',
    timestamp: 5,
  } as const;
  dispatch(
    createTx([
      {
        ...send,
        id: 'lost',
        txHash: '0x1',
        status: 'PENDING',
        nonce: 7,
        amount: '100',
        counterparty: ADDRESS,
      },
      { ...send, id: 'served', txHash: '0x2', status: 'PENDING' },
      { ...send, id: 'final', txHash: '0x3', status: 'SUCCESS' },
      { ...send, id: 'incoming', txHash: '0x4', status: 'CONFIRMING', direction: 'RECEIVE' },
    ]),
  );
  askServer.mockImplementation(async (_host, method, [{ txHash }]) => {
    if (method === 'wallet.getAccountTx' && txHash === '0x2') return { txHash };
    throw new Error('offline');
  });
  init();
  await settle();
  await settle();
  const txs = selectAllTxs();
  expect(Object.fromEntries(txs.map(({ txHash, caip2 }) => [txHash, caip2]))).toEqual({
    '0x1': 'eip155:1',
    '0x2': undefined,
    '0x3': undefined,
    '0x4': undefined,
  });
  expect(txs.find(({ txHash }) => txHash === '0x1')).toMatchObject({ timestamp: 5, nonce: 7, isLocal: true });
});

test('older records take the present form, also when a step before fails', () => {
  startStore();
  dispatch({ type: 'DELETE_CHAIN', payload: { id: 'TEZOS' } });
  dispatch({ type: 'CREATE_EOS_PENDING_ACCOUNT', payload: { id: 'f', fileId: 'f' } });
  dispatch(
    createWallet({ wallet: { chainType: 'EOS', address: 'carol', fileId: 'f' }, network: { id: 'eos' } }),
  );
  getAccount.mockImplementation(() => {
    throw new Error('no node');
  });

  updateApproveCache({ '': true, 'shop.example': true });

  const { getState } = storeAccessor;
  const tokens = [{ address: '0x1' }];
  const state = {
    ...getState().assetToken,
    [`ETHEREUM-MAINNET-1-SourceData-${ADDRESS}`]: tokens,
    'UNKNOWN-MAINNET-1-SourceData-x': [],
  };
  storeAccessor.getState = () => ({ ...getState(), assetToken: { ...state, ...getState().assetToken } });
  const actions: unknown[] = [];
  const { dispatch: run } = storeAccessor;
  storeAccessor.dispatch = ((action: object) => {
    actions.push(action);
    return run(action as never);
  }) as typeof run;

  init();
  expect(selectChainById('TEZOS')).toMatchObject({ name: 'XTZ', block: {} });
  expect(getState().wallet.eosPendingAccounts).toEqual([]);
  expect(dappApproveCacheState.get()).toEqual({ 'shop.example': true });
  expect(getState().assetToken.token).toEqual({ [`eip155:1:${ADDRESS}-SourceData`]: tokens });
  expect(actions).toContainEqual({
    type: 'DELETE_KEY',
    payload: { key: `ETHEREUM-MAINNET-1-SourceData-${ADDRESS}` },
  });
});
