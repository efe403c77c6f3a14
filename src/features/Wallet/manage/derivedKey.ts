import { isOldTcChain } from '@/base/chainTypes';
import { callKeyStore } from '@/native/bridges/kpx';
import { legacyKeyStore } from '@/native/bridges/legacy';
import type { WalletRecord } from '@/store/models/types';

type Owner = Pick<WalletRecord, 'chainType' | 'fileId'>;

const cache = ({ chainType, fileId: id = '' }: Owner, password: string): Promise<unknown> =>
  isOldTcChain(chainType)
    ? legacyKeyStore.cacheDerivedKey({ id, password })
    : callKeyStore('cache_derived_key', { id, password });

/** Forgets the key with which the wallet signs without its password. */
export const deleteDerivedKey = ({ chainType, fileId: id = '' }: Owner): Promise<unknown> =>
  isOldTcChain(chainType) ? legacyKeyStore.deleteDerivedKey(id) : callKeyStore('delete_derived_key', { id });

const isDuplicate = (error: unknown) => (error as Error).message === 'keychain_duplicate';

/** Keeps the key of this password behind the device's biometric lock. */
export async function cacheDerivedKey(wallet: Owner, password: string): Promise<void> {
  try {
    await cache(wallet, password);
  } catch (error) {
    if (!isDuplicate(error)) throw error;
    // The one that is there may be of an old password.
    await deleteDerivedKey(wallet);
    await cache(wallet, password).catch((again) => {
      if (!isDuplicate(again)) throw again;
    });
  }
}
