import { isOldTcChain } from '@/base/chainTypes';
import { callKeyStore } from '@/native/bridges/kpx';
import { legacyKeyStore } from '@/native/bridges/legacy';
import type { WalletRecord } from '@/store/models/types';

/** Asks for the user's finger or face; the key then stands for the wallet's password. */
export async function getDerivedKey({ chainType, fileId: id = '' }: WalletRecord): Promise<string> {
  const { derivedKey } = isOldTcChain(chainType)
    ? await legacyKeyStore.getDerivedKey({ id })
    : await callKeyStore('get_derived_key', { id });
  return derivedKey;
}
