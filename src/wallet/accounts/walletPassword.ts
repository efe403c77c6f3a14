import { messageOf } from '@/base/text';
import { callKeyStore } from '@/native/bridges/kpx';
import { legacyKeyStore } from '@/native/bridges/legacy';
import type { WalletRecord } from '@/store/models/types';
import { isKpxWallet } from '@/store/wallets/sources';

type Owner = Pick<WalletRecord, 'fileId' | 'apiVersion'>;

/** Fails with "password_incorrect" where another password protects the wallet's keys. */
export async function verifyWalletPassword(wallet: Owner, password: string): Promise<void> {
  const id = wallet.fileId ?? '';
  if (!isKpxWallet(wallet)) {
    await legacyKeyStore.verifyPassword({ id, password });
    return;
  }
  const { isSuccess, error } = await callKeyStore('keystore_common_verify', { id, password });
  if (!isSuccess) throw new Error(error ?? '');
}

export async function isWalletPassword(wallet: Owner, password: string): Promise<boolean> {
  try {
    await verifyWalletPassword(wallet, password);
    return true;
  } catch (error) {
    // A record can outlive its key.
    if (!['password_incorrect', 'wallet_not_found'].includes(messageOf(error))) throw error;
    return false;
  }
}
