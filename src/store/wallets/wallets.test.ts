import { beforeEach, expect, test, vi } from 'vitest';
import type { EosPermission, WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { createAssetToken, updateSourceData } from '@/store/tokens/tokenRecords';
import { selectAssetTokensByWallet, selectSourceData } from '@/store/tokens/tokenSelectors';
import { createTx } from '@/store/transactions/transactions';
import { selectAllTxs } from '@/store/transactions/txSelectors';
import { getDerivationsByChains, getHWPath } from '@/store/wallets/derivations';
import { isBackuped } from '@/store/wallets/walletSelectors';
import { getAccountPath, getChainPath, WALLET_TYPES } from './paths';
import {
  getEosPublicKey,
  getExportMode,
  getImportMode,
  getWalletDefaultName,
  isNewPublicKeysExported,
  isTorviWallet,
} from './sources';
import { ALICE, BOB, eos, mainnet, polygon, startWalletStore } from './testStore';
import {
  createWallet,
  deleteWallet,
  switchAccount,
  switchCurrentWallet,
  updateWallet,
} from './walletActions';
import * as select from './walletSelectors';

const setNotice = vi.hoisted(() => vi.fn());
vi.mock('@/store/localData/globalSetters', () => ({ updateEosPermissions: setNotice }));

beforeEach(() => {
  startWalletStore();
});

test('a wallet is stored under its checksummed address and keeps what a second import does not name', () => {
  const wallet = { chainType: 'ETHEREUM', address: ALICE.toLowerCase() } as const;
  dispatch(
    createWallet({ wallet: { ...wallet, name: 'Savings', showAllTokenSwitch: true }, network: mainnet }),
  );
  dispatch(createWallet([{ wallet: { ...wallet, source: 'PRIVATE' }, network: polygon }]));
  expect(select.selectAllWallets()).toEqual([
    expect.objectContaining({
      id: `ETHEREUM-${ALICE}`,
      address: ALICE,
      name: 'Savings',
      source: 'PRIVATE',
      showAllTokenSwitch: false,
      networkConfig: { currentId: 'polygon' },
    }),
  ]);
  expect(select.selectCurrentWallet()).toEqual({ id: null });
  dispatch(switchCurrentWallet(`ETHEREUM-${ALICE}`));
  expect(select.selectCurrentWallet().name).toBe('Savings');
});

test('deleting wallets clears their tokens, lists and transactions and nothing of their neighbours', () => {
  const accounts = ['alice', 'alice1234512', 'bob'];
  for (const address of accounts) {
    dispatch(createWallet({ wallet: { chainType: 'EOS', address }, network: eos }));
    dispatch(updateSourceData(`${eos.caip2}:${address}`, [{ address: 'x' }] as never));
    const token = { address: 'EOS@eosio.token', symbol: 'EOS', decimal: 0 };
    dispatch(createAssetToken({ ...token, chainType: 'EOS', chainId: eos.chainId, walletAddress: address }));
    dispatch(createTx({ chainType: 'EOS', chainId: eos.chainId, address, txHash: address }));
  }
  const left = () => ({
    lists: accounts.filter((address) => selectSourceData(`${eos.caip2}:${address}`).length > 0),
    tokens: accounts.filter((address) => selectAssetTokensByWallet(`EOS-${address}`).length > 0),
    txs: selectAllTxs().map(({ txHash }) => txHash),
  });

  dispatch(deleteWallet('EOS-alice'));
  const others = ['alice1234512', 'bob'];
  expect(left()).toEqual({ lists: others, tokens: others, txs: others });

  dispatch(deleteWallet('EOS-bob', true));
  expect(left()).toEqual({ lists: [others[0]], tokens: [others[0]], txs: others });

  switchAccount({ id: 'EOS-carol', chainType: 'EOS', address: 'carol' }, 'EOS-alice1234512', eos);
  expect(select.selectAllWallets().map(({ id }) => id)).toEqual(['EOS-carol']);
  switchAccount({ id: 'EOS-carol', chainType: 'EOS', address: 'carol' }, 'EOS-carol', eos);
  expect(select.selectCurrentWallet().address).toBe('carol');
});

test('selectors find wallets by kind, key and address', () => {
  const wallets: Partial<WalletRecord>[] = [
    { chainType: 'ETHEREUM', address: ALICE, source: 'NEW_IDENTITY' },
    { chainType: 'ETHEREUM', address: BOB, source: 'TORVI', fileId: 'device', relatedAddress: 'r' },
    { chainType: 'EOS', address: 'alice', source: 'RECOVERED_IDENTITY', publicKeys: ['EOS1'] },
    {
      chainType: 'EOS',
      address: 'bob',
      source: 'WIF',
      publicKeys: [{ publicKey: 'EOS2', derivedMode: 'IMPORTED' }] as never,
    },
  ];
  for (const wallet of wallets) dispatch(createWallet({ wallet: wallet as never, network: mainnet }));
  const names = (found: (WalletRecord | undefined)[]) => found.map((wallet) => wallet?.address);

  expect(names(select.selectWalletsByChain('EOS'))).toEqual(['alice', 'bob']);
  expect(names(select.selectWalletsByAddress(BOB.toLowerCase()))).toEqual([BOB]);
  expect(names(select.selectIdentityWallets())).toEqual([ALICE, 'alice']);
  expect(names(select.selectIdentityEosWallet())).toEqual(['alice']);
  expect(names([select.selectIdentityWalletByChainType('ETHEREUM')])).toEqual([ALICE]);
  expect(names(select.selectEosWalletByPublicKey('EOS1'))).toEqual(['alice']);
  expect(names(select.selectEosWalletByPublicKey('EOS2'))).toEqual(['bob']);
  expect(names(select.selectHardWallets())).toEqual([BOB]);
  expect(names(select.selectHardWalletsById('device'))).toEqual([BOB]);
  expect(names(select.selectWalletWithRelatedAddress())).toEqual([BOB]);
  expect(names([select.selectWalletByRelatedAddress('r')])).toEqual([BOB]);
  expect(select.selectWalletById('EOS-nobody')).toBeNull();
});

test.each([
  ['ETHEREUM', 'RECOVERED_IDENTITY', 'PRIVATE|MNEMONIC|KEYSTORE'],
  ['ETHEREUM', 'KEYSTORE', 'PRIVATE|KEYSTORE'],
  ['ETHEREUM', 'WATCHING', ''],
  ['ETHEREUM', 'TORVI', ''],
  ['BITCOIN', 'PRIVATE', ''],
  ['BITCOIN', 'WIF', 'WIF'],
  ['LITECOIN', 'NEW_IDENTITY', 'MNEMONIC|PRIVATE'],
  ['EOS', 'MNEMONIC', 'MNEMONIC|WIF'],
  ['COSMOS', 'PRIVATE', ''],
  ['POLKADOT', 'KEYSTORE', 'KEYSTORE'],
  ['ETHEREUM2', 'MNEMONIC', ''],
] as const)('a %s wallet from %s may export "%s"', (chainType, source, kinds) => {
  expect(getExportMode(chainType, source)).toBe(kinds);
});

test('kinds of wallets decide on import, backup and names', () => {
  expect(getImportMode('COSMOS')).toEqual(['MNEMONIC']);
  expect(getImportMode('ETHEREUM')).toContain('WATCHING');
  expect(['TORVI', 'my torvi', 'WIF', undefined].map(isTorviWallet)).toEqual([true, true, false, false]);
  expect([isBackuped({ source: 'NEW_IDENTITY' }), isBackuped({ source: 'WIF' })]).toEqual([false, true]);
  expect([getWalletDefaultName('COSMOS'), getWalletDefaultName('ETHEREUM2')]).toEqual(['ATOM', 'VELMORA']);
  expect(WALLET_TYPES.filter(({ tab }) => tab)).toHaveLength(13);
});

test('an EOS key is picked by its mode, then by the permission', () => {
  const direct = (publicKey: string) => ({ publicKey, derivedMode: 'PATH_DIRECTLY' });
  const wallet = { source: 'NEW_IDENTITY', publicKeys: [direct('A'), direct('B'), 'C'] as never };
  expect(getEosPublicKey(wallet, 'owner', 'PATH_DIRECTLY')).toBe('A');
  expect(getEosPublicKey(wallet, 'active', 'PATH_DIRECTLY')).toBe('B');
  expect(['owner', 'active'].map((permission) => getEosPublicKey(wallet, permission))).toEqual(['C', 'C']);
  expect(getEosPublicKey(wallet, 'owner', 'IMPORTED')).toBeUndefined();
  expect(getEosPublicKey({ publicKeys: [direct('A')] as never }, 'active')).toBe('A');
  expect(isNewPublicKeysExported(wallet)).toBe(true);
  expect(isNewPublicKeysExported({ source: 'NEW_IDENTITY', publicKeys: ['C'] })).toBe(false);
});

test("a change of an EOS account's permissions raises the notice", () => {
  const permission = (perm_name: string, key: string, linked_actions?: EosPermission['linked_actions']) => ({
    perm_name,
    required_auth: { keys: [{ key }] },
    ...(linked_actions && { linked_actions }),
  });
  const owner = permission('owner', 'K1', []);
  const active = permission('active', 'K2', []);
  dispatch(createWallet({ wallet: { chainType: 'EOS', address: 'alice' }, network: eos }));
  const setPermissions = (...permissions: EosPermission[]) => {
    setNotice.mockClear();
    dispatch(updateWallet({ id: 'EOS-alice', permissions }));
    return setNotice.mock.calls.length > 0;
  };

  expect(setPermissions(active, owner)).toBe(true);
  expect(setPermissions(owner, active)).toBe(false);
  expect(setPermissions(owner, permission('active', 'K2'))).toBe(false);
  expect(setPermissions(owner, permission('active', 'thief'))).toBe(true);
  expect(setNotice).toHaveBeenCalledWith({ status: 1, walletId: 'EOS-alice' });
});

test('derivation paths follow chain, network and device', () => {
  expect(getChainPath(0, 'BITCOIN')).toBe("m/49'/0'/0'");
  expect(getChainPath(0, 'BITCOIN', 'NONE')).toBe("m/44'/0'/0'");
  expect(getChainPath(145, 'BITCOIN')).toBeUndefined();
  expect(getChainPath(2, 'LITECOIN', 'P2WPKH')).toBe("m/44'/2'/0'/0/0");
  expect(getAccountPath("m/44'/60'/0'/0/0")).toBe("m/44'/60'/0'");

  expect(getDerivationsByChains(['BITCOIN', 'ETHEREUM2', 'KUSAMA'])).toEqual([
    { chainType: 'BITCOIN', path: "m/44'/0'/0'", network: 'MAINNET', segWit: 'P2WPKH', chainId: 0 },
    {
      chainType: 'ETHEREUM2',
      path: 'm/12381/3600/0/0',
      network: 'MAINNET',
      segWit: '',
      chainId: 1,
      curve: 'BLS',
    },
    { chainType: 'KUSAMA', path: '', network: '', segWit: '', chainId: '' },
  ]);
  expect(getHWPath({ chainType: 'BITCOIN' })).toBe("m/49'/0'/0'");
  expect(getHWPath({ chainType: 'POLKADOT' })).toBe("m/44'/354'/0'/0'/0'");
});
