/*
 * Checks that an identity's removal can be resumed after the app ended midway, and that it never
 * drops records whose keys still exist. A test key store stands behind the native modules, and the
 * store's `reset` is a mock, so its calls show whether the records would have been removed.
 * `removeHalfway` produces the interrupted state from which each test starts.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import type { ChainType } from '@/base/chainTypes';
import { PASSWORD, testKeyStore } from '@/native/keyStore/testKeyStore';
import { keyValueStorage } from '@/platform/keyValueStorage';
import { createIdentity } from '@/store/identityActions';
import type { NetworkRecord } from '@/store/models/types';
import { networks } from '@/store/networks/builtIn';
import { selectDefaultNetworkByEnv } from '@/store/networks/networkSelectors';
import { dispatch, storeAccessor } from '@/store/storeAccessor';
import { createWallet } from '@/store/wallets/walletActions';
import { finishRemoval, removeIdentity } from './removeIdentity';

/**
 * Vitest moves `vi.mock` calls above the imports, so what their factories use must be hoisted as
 * well. `native` is looked up at each call, which lets `addIdentity` swap in a new key store.
 */
const app = vi.hoisted(() => ({
  native: {} as ReturnType<typeof import('@/native/keyStore/testKeyStore').testKeyStore>,
  restart: vi.fn(),
}));
vi.mock('@/native', () => ({ nativeModule: (name: 'KpxAPI' | 'WalletAPI') => app.native[name] }));
vi.mock('@/ui', () => ({ Toast: { hide: async () => {} } }));
vi.mock('@/services/translations/overTheAir', () => ({ initTranslations: async () => {} }));
vi.mock('@/native/biometricMode', () => ({ updateMode: async () => {} }));
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: { restartApp: app.restart } }));

const reset = vi.fn();
const secrets = { password: PASSWORD, passwordHint: '' };
const labels = { name: 'Anna', network: 'MAINNET', segWit: 'P2WPKH' };

function record(wallet: { id: string; chainType: ChainType; address: string }): void {
  const network = selectDefaultNetworkByEnv(wallet.chainType);
  // `fileId` must be the key store's id, as `removeIdentity` uses it to ask whether a key is still
  // there.
  if (network) dispatch(createWallet([{ wallet: { ...wallet, fileId: wallet.id }, network }]));
}

async function addIdentity(): Promise<string> {
  app.native = testKeyStore();
  const request = { ...labels, ...secrets, source: 'NEW_IDENTITY' };
  const { identifier, ipfsId, wallets } = await app.native.WalletAPI.createIdentity(request);
  startStore(networks.map((network) => ({ ...network, id: network.caip2 }) as NetworkRecord));
  // With the mock in place the records outlive a removal, just as when the app ends too early.
  Object.assign(storeAccessor, { reset });
  dispatch(
    createIdentity({ identifier, ipfsId, name: 'Anna', isBackup: true, email: '', quizPassed: false }),
  );
  wallets.forEach(record);
  return identifier;
}

/** Removes an identity, but the app ends when the keys are gone and the records are not. */
async function removeHalfway(): Promise<string> {
  await addIdentity();
  // This promise never settles, so the removal stops right after the keys are gone and before
  // anything that follows the reset.
  reset.mockReturnValueOnce(new Promise(() => {}));
  void removeIdentity(PASSWORD);
  await vi.waitFor(() => expect(reset).toHaveBeenCalledOnce());
  reset.mockClear();
  // The mark is the only entry in the storage, so its name can be read from there.
  const [mark = ''] = await keyValueStorage.getAllKeys();
  return mark;
}

beforeEach(async () => {
  vi.resetAllMocks();
  await keyValueStorage.clear();
});

it('completes a removal during which the app ended, at the next start or when asked again', async () => {
  const mark = await removeHalfway();
  await finishRemoval();
  // The key store no longer knows the identity and none of the recorded keys is left, so the
  // removal carries on to the reset and the restart.
  expect([reset.mock.calls.length, app.restart.mock.calls.length]).toEqual([1, 1]);

  // Without the mark the next start does nothing, and only an explicit request completes the
  // removal.
  await keyValueStorage.removeItem(mark);
  await finishRemoval();
  expect(reset).toHaveBeenCalledOnce();
  await removeIdentity(PASSWORD);
  expect(reset).toHaveBeenCalledTimes(2);
});

it('keeps the records of a wallet that was added after an interrupted removal', async () => {
  await removeHalfway();
  const key = { chainType: 'ETHEREUM', privateKey: '11'.repeat(32), source: 'PRIVATE', overwrite: true };
  const wallet = await app.native.WalletAPI.importWalletFromPrivateKey({ ...labels, ...secrets, ...key });
  // This key does exist, so the refusal `invalid_identity` no longer counts as a finished removal.
  record(wallet);
  await expect(finishRemoval()).rejects.toThrow('invalid_identity');
  await expect(removeIdentity(PASSWORD)).rejects.toThrow('invalid_identity');
  expect(reset).not.toHaveBeenCalled();
});

it('keeps everything when the app ended before the keys were removed, also when they are damaged', async () => {
  const mark = await removeHalfway();
  const identifier = await addIdentity();
  const { WalletAPI, disk } = app.native;
  await finishRemoval();
  // Now the mark names the present identity, so its removal is tried with an empty password. The
  // key store refuses, the mark is dropped and the error is swallowed.
  await keyValueStorage.setItem(mark, identifier);
  await finishRemoval();
  expect((await WalletAPI.exportIdentity({ identifier, password: PASSWORD })).mnemonic).toBeTruthy();
  expect(await keyValueStorage.getAllKeys()).toEqual([]);

  await keyValueStorage.setItem(mark, identifier);
  // A damaged key fails with something other than `wallet_not_found` and so counts as present,
  // which keeps the records.
  for (const name of disk.entries.keys()) disk.entries.set(name, 'damaged');
  await expect(finishRemoval()).rejects.toThrow('invalid_identity');
  expect(reset).not.toHaveBeenCalled();
});
