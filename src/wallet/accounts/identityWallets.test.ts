import { beforeEach, expect, test, vi } from 'vitest';
import { PASSWORD, PHRASE } from '@/native/keyStore/testKeyStore';
import { dispatch } from '@/store/storeAccessor';
import { mainnet, startWalletStore, tron } from '@/store/wallets/testStore';
import { createWallet, deleteWallet, updateWallet } from '@/store/wallets/walletActions';
import { selectAllWallets } from '@/store/wallets/walletSelectors';
import { pickRandomAvatar } from '@/ui/icon/avatars';
import {
  deriveWalletByMnemonicUseKPX,
  overWalletLimit,
  overWalletLimitForV1Migration,
  resetWalletHelper,
} from './identityWallets';

const showAlert = vi.hoisted(() => vi.fn());
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert }));
vi.mock('@/native', () => import('@/native/keyStore/testNative'));

beforeEach(() => {
  showAlert.mockClear();
  startWalletStore([mainnet, tron, { ...tron, id: 'tezos', chainType: 'TEZOS', caip2: 'tezos:x' }]);
});

const derive = (password = PASSWORD, transform?: Parameters<typeof deriveWalletByMnemonicUseKPX>[1]) =>
  deriveWalletByMnemonicUseKPX(
    {
      mnemonic: PHRASE,
      password,
      source: 'NEW_IDENTITY',
      passwordHint: 'hint',
      kpxChains: ['TRON', 'TEZOS'],
    },
    transform,
  );

test('deriving again finds the same wallets and keeps what the user gave them', async () => {
  const wallets = await derive();
  expect(wallets).toMatchObject([
    { chainType: 'TRON', apiVersion: 2.5, name: 'TRX', exportMode: 'MNEMONIC|PRIVATE', enableDK: false },
    { chainType: 'TEZOS', fileId: wallets[0]?.fileId },
  ]);
  const [{ id = '', address = '' } = {}] = selectAllWallets();
  expect(address).toMatch(/^T/);
  dispatch(updateWallet({ id, tokenSortType: 'name' }));
  await derive();
  expect(selectAllWallets()).toHaveLength(2);
  expect(selectAllWallets()[0]).toMatchObject({ id, address, tokenSortType: 'name' });
});

test('a phrase whose wallets are gone is taken under its new password, one in use is not', async () => {
  await derive();
  await expect(derive('another password')).rejects.toThrow('password_incorrect');
  dispatch(deleteWallet(selectAllWallets().map(({ id }) => id)));
  await derive('another password');
  expect(selectAllWallets()).toHaveLength(2);
  dispatch(deleteWallet(selectAllWallets().map(({ id }) => id)));
  await derive();
});

test('nothing is stored when the list can not be completed', async () => {
  await expect(derive(PASSWORD, () => Promise.reject(new Error('no key')))).rejects.toThrow('no key');
  expect(selectAllWallets()).toEqual([]);
  await derive(PASSWORD, (wallets) => wallets.slice(0, 1));
  expect(selectAllWallets()).toHaveLength(1);
});

test('only imported wallets count towards the limit, and migrated ones have their own', () => {
  const add = (count: number, fields: object) => {
    const start = selectAllWallets().length;
    const wallets = Array.from({ length: count }, (_, index) => ({
      wallet: { chainType: 'ETHEREUM' as const, address: `0x${start + index}`, ...fields },
      network: mainnet,
    }));
    dispatch(createWallet(wallets));
  };
  add(8, { source: 'PRIVATE' });
  add(3, { source: 'RECOVERED_IDENTITY' });
  add(3, { source: 'TORVI' });
  add(8, { source: 'KEYSTORE', meta: 'v1Migration' });
  expect(overWalletLimit('ETHEREUM')).toBe(false);
  expect([2, 3].map((count) => overWalletLimitForV1Migration(count))).toEqual([false, true]);
  expect(showAlert).not.toHaveBeenCalled();
  add(1, { source: 'MNEMONIC' });
  expect(overWalletLimit('ETHEREUM')).toBe(true);
  expect(overWalletLimitForV1Migration(3, true)).toBe(true);
  expect(showAlert).toHaveBeenCalledTimes(2);
});

test('an import replaces a wallet only when the user agrees, and never one of the identity', () => {
  const ask = (existing?: { source: string }) => {
    const answers: string[] = [];
    resetWalletHelper(
      existing,
      () => answers.push('reset'),
      () => answers.push('cancel'),
    );
    return answers;
  };
  expect(ask()).toEqual(['reset']);
  expect(ask({ source: 'NEW_IDENTITY' })).toEqual(['cancel']);
  const answers = ask({ source: 'PRIVATE' });
  expect(answers).toEqual([]);
  showAlert.mock.lastCall?.[2][1].onPress();
  expect(answers).toEqual(['reset']);
});

test('every default avatar can come up', () => {
  const random = vi.spyOn(Math, 'random');
  const keys = [0, 0.5, 0.999].map((value) => {
    random.mockReturnValueOnce(value);
    return pickRandomAvatar();
  });
  random.mockRestore();
  expect(keys).toEqual(['0', '5', '10']);
});
