import { expect, it } from 'vitest';
import type { WalletRecord } from '@/store/models/types';
import { getCreateAbleChainCoinNames, getMenus, getWalletRows } from './walletRows';

it('arranges the wallets under their menus', () => {
  const make = (chainType: string, source: string, createdAt: number, more: object = {}) =>
    ({ id: `${chainType}${createdAt}`, chainType, source, createdAt, address: 'a', ...more }) as WalletRecord;
  const wallets = [
    make('BITCOIN', 'NEW_IDENTITY', 1),
    make('ETHEREUM', 'NEW_IDENTITY', 2),
    make('ETHEREUM', 'NEW_IDENTITY', 3),
    make('ETHEREUM', 'TORVI', 4, { fileId: 'device1' }),
    make('ETHEREUM', 'TORVI', 5, { fileId: 'device2' }),
    make('EOS', 'NEW_IDENTITY', 6, { address: '' }),
    make('ETHEREUM2', 'MNEMONIC', 7),
  ];
  const rows = getWalletRows('identity', wallets);
  const nameOf = (row: (typeof rows)[number]) => (row.type === 'wallet' ? row.wallet.id : row.key);
  expect(rows.map(nameOf)).toEqual([
    ...['wallets_under_your_identity', 'ETHEREUM3', 'ETHEREUM2', 'BITCOIN1', 'EOS6', 'addChains'],
    ...['device-device2', 'ETHEREUM5', 'add-device2'],
    ...['device-device1', 'ETHEREUM4', 'add-device1'],
  ]);
  // Devices have no Tezos.
  expect(rows.at(-1)).toMatchObject({ names: 'BTC, ATOM, EOS, TRX, CKB, BCH, LTC, KSM, DOT, FIL' });
  expect(getWalletRows('identity', wallets, true).map(nameOf)).toEqual(
    rows.map(nameOf).filter((name) => !name.startsWith('add')),
  );
  expect(getMenus(wallets).map(({ name }) => name)).toEqual(['identity', 'ETH', 'BTC']);
  expect(getCreateAbleChainCoinNames(wallets)).toBe('ATOM, TRX, CKB, BCH, LTC, KSM, DOT, FIL, XTZ');
});
