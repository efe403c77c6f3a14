import { beforeEach, expect, test, vi } from 'vitest';
import { dbReducer } from '@/store/models/models';
import { orm } from '@/store/orm';
import type { DbState } from '@/store/tables';

vi.mock('@/base/errorReporter', () => ({ addBreadcrumb: vi.fn(), captureException: vi.fn() }));
vi.mock('@/base/caip2', () => ({ genAccountId: (...parts: string[]) => parts.join(':') }));
vi.mock('@/store/networks/selectNetwork', () => ({ selectNetworkByWallet: vi.fn() }));
vi.mock('@/base/format/text', () => ({
  textOverflow: (text: string, length: number) => text.slice(0, length),
}));
vi.mock('@/store/serverTime', () => ({ getTimestamp: () => 1700 }));
vi.mock('@/store/wallets/walletSelectors', () => ({ selectCurrentWallet: vi.fn() }));
vi.mock('@/store/tokens/picture', () => ({ getTokenPicture: () => 'placeholder' }));
vi.mock('@/store/transactions/txSelectors', () => ({
  selectTxsByWalletId: (id: string) => {
    if (id === 'EOS-broken') throw new Error('no network');
    return [{ id: `tx of ${id}` }];
  },
}));

let db: DbState;
const run = (type: string, payload: unknown) => {
  db = dbReducer(db, { type, payload });
};
const rows = (table: keyof DbState) => Object.values(db[table].itemsById);

beforeEach(() => {
  db = orm.getEmptyState();
});

test('wallets get their id and defaults, and go with their tokens and transactions', () => {
  const wallet = (address: string) => ({ id: 'any', chainType: 'EOS', address });
  const token = { chainType: 'EOS', chainId: 'main', address: 'eosio.token', symbol: 'EOS' };
  run('CREATE_WALLET', [wallet('alice'), wallet('bob'), wallet('broken')]);
  run('CREATE_WALLET', { ...wallet('alice'), name: 'A' });
  run('CREATE_ASSETTOKEN', [
    { ...token, walletAddress: 'alice' },
    { ...token, walletAddress: 'bob' },
    { ...token, walletAddress: 'broken' },
  ]);
  run('CREATE_TX', [
    { id: 'tx of EOS-alice', caip2: 'eos:1', txHash: '1' },
    { id: 'tx of EOS-bob', caip2: 'eos:1', txHash: '2' },
  ]);
  expect(db.Wallet.items).toEqual(['EOS-alice', 'EOS-bob', 'EOS-broken']);
  expect(db.Wallet.itemsById['EOS-alice']).toMatchObject({
    name: 'A',
    avatar: 1,
    permissions: [],
    networkConfig: { currentId: null },
    createdAt: expect.any(Number),
  });

  run('MIGRATE_ACCOUNT', { id: 'EOS-alice', derivedMode: 'new' });
  expect(db.Wallet.itemsById['EOS-alice']?.derivedMode).toBe('new');
  run('DELETE_WALLET', { id: 'EOS-alice', isSwitch: true });
  expect([db.Tx.items.length, db.AssetToken.items.length]).toEqual([2, 2]);
  run('DELETE_WALLET', { id: ['EOS-broken', 'EOS-missing', 'EOS-bob'] });
  expect(db.Tx.items).toEqual(['tx of EOS-alice']);
  expect([db.Wallet.items, db.AssetToken.items]).toEqual([[], []]);
});

test('a token is completed when it is created', () => {
  const token = {
    chainType: 'COSMOS',
    chainId: 'theta',
    walletAddress: 'cosmos1',
    address: 'umuon',
    symbol: 'A'.repeat(25),
    decimal: 6,
  };
  run('CREATE_ASSETTOKEN', token);
  const id = 'COSMOS-theta-cosmos1-umuon';
  expect(rows('AssetToken')).toEqual([
    {
      ...token,
      id,
      walletId: 'COSMOS-cosmos1',
      symbol: 'A'.repeat(20),
      logo: 'placeholder',
      isMain: false,
      visible: 'CLOSE',
      transferable: true,
      precision: 4,
    },
  ]);
  run('UPDATE_ASSETTOKEN', [
    { id, visible: 'OPEN' },
    { id: 'missing', visible: 'OPEN' },
  ]);
  expect(rows('AssetToken')).toEqual([expect.objectContaining({ visible: 'OPEN' })]);
  run('DELETE_ASSETTOKEN', [id, 'missing']);
  expect(db.AssetToken.items).toEqual([]);
});

test('a transaction with its action index replaces the one stored without', () => {
  const tx = { chainType: 'ETHEREUM', chainId: 1, txHash: '0xh', direction: 'RECEIVE' };
  run('CREATE_TX', tx);
  run('CREATE_TX', [
    { ...tx, eventIndex: 3, ext: '{"memo":"from ext"}' },
    { ...tx, txHash: '0xi', ext: 'no JSON' },
    { caip2: 'eip155:1', walletAddress: '0xw', txHash: '0xh', tokenAddress: '0xt' },
  ]);
  expect(db.Tx.items).toEqual(['ETHEREUM-1-0xh-3-RECEIVE', 'ETHEREUM-1-0xi-RECEIVE', 'eip155:1:0xw-0xt-0xh']);
  run('UPDATE_TX', { id: 'ETHEREUM-1-0xi-RECEIVE', ext: '{"status":"SUCCESS","id":"other"}' });
  expect(rows('Tx')).toEqual([
    expect.objectContaining({ memo: 'from ext' }),
    expect.objectContaining({ id: 'ETHEREUM-1-0xi-RECEIVE', status: 'SUCCESS' }),
    expect.objectContaining({ txHash: '0xh' }),
  ]);
  run('DELETE_TX', { id: ['ETHEREUM-1-0xi-RECEIVE', 'missing'] });
  expect(db.Tx.items).toHaveLength(2);
});

test('chains merge their block heights by network', () => {
  run('CREATE_CHAIN', { id: 'ETHEREUM', name: 'ETH', block: { 'eip155:1': { latest: 1 } } });
  run('UPDATE_CHAIN', { id: 'ETHEREUM', block: { 'eip155:56': { latest: 2 } } });
  expect(rows('Chain')).toEqual([
    { id: 'ETHEREUM', name: 'ETH', block: { 'eip155:1': { latest: 1 }, 'eip155:56': { latest: 2 } } },
  ]);
  run('DELETE_CHAIN', { id: 'ETHEREUM' });
  expect(rows('Chain')).toEqual([]);
});

test('contacts and pending allowances', () => {
  const contact = { chainType: 'ETHEREUM', address: '0xAb', name: 'Ann' };
  run('CREATE_CONTACT', contact);
  expect(rows('Contact')).toEqual([{ ...contact, id: 'ETHEREUM-0xAb', description: '', timestamp: 1700 }]);
  run('UPDATE_CONTACT', { id: 'ETHEREUM-0xAb', name: 'Bo' });
  expect(rows('Contact')).toEqual([expect.objectContaining({ name: 'Bo', description: '' })]);
  run('DELETE_CONTACT', [{ id: 'ETHEREUM-0xAb' }]);
  expect(rows('Contact')).toEqual([]);

  const allowance = { walletAddress: '0xA', protocol: 'P', contractAddress: '0xC' };
  run('CREATE_AllOWANCE_PENDING', { ...allowance, tx: '0xF', operateType: 'approve' });
  expect(rows('AllowancePending')).toEqual([
    { id: '0xa-p-0xc', timestamp: 1700, tx: '0xf', operateType: 'approve' },
  ]);
  run('DELETE_AllOWANCE_PENDING', { id: '0xa-p-0xc' });
  expect(rows('AllowancePending')).toEqual([]);
});

test('actions that name an id without a row change nothing', () => {
  const before = db;
  const payload = { id: 'missing', derivedMode: 'x', block: {} };
  for (const type of ['UPDATE_CHAIN', 'UPDATE_WALLET', 'MIGRATE_ACCOUNT', 'DELETE_WALLET', 'UPDATE_TX']) {
    run(type, payload);
  }
  for (const type of ['UPDATE_CONTACT', 'DELETE_CONTACT', 'DELETE_CHAIN', 'DELETE_AllOWANCE_PENDING']) {
    run(type, payload);
  }
  expect(db).toBe(before);
});
