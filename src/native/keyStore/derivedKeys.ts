import { bytesToHex } from '@noble/hashes/utils.js';
import type { BiometricMode } from '@/platform/biometricsTypes';
import type { SecureStorage } from '@/platform/secureStorageTypes';
import type { Store, Vault } from './vault/vault';

export interface DerivedKeyOptions {
  vault: Vault;
  secureStorage: SecureStorage;
  biometrics: { getBiometricMode(): Promise<BiometricMode> };
  /** What the device's prompt says, in the language of the moment. */
  biometricPrompt: () => string;
}

const keyName = (id: string) => `keyStore.derivedKey.${id}`;
// Tells without a prompt which key is kept: the salt that it was made with.
const markName = (id: string) => `keyStore.hasDerivedKey.${id}`;

/** Biometric signing: the key that a password gives, kept behind the device's prompt. */
export function createDerivedKeys({ vault, secureStorage, biometrics, biometricPrompt }: DerivedKeyOptions) {
  const protection = () => ({ requireAuthentication: true, prompt: biometricPrompt() });

  async function getMode(): Promise<string> {
    const mode = await biometrics.getBiometricMode();
    return mode === 'none' ? '' : mode;
  }

  async function askDevice<Result>(answer: Promise<Result>): Promise<Result> {
    try {
      return await answer;
    } catch (error) {
      const isPrompt = error instanceof Error && error.message.startsWith('biometrics_');
      throw isPrompt ? error : new Error('keystore_key_error');
    }
  }

  async function cache({ id, password }: { id: string; password: string }) {
    const store = await vault.find(id);
    const derivedKey = await vault.withOpen(store, { password }, ({ key }) => bytesToHex(key));
    const { salt } = store.kdf;
    if ((await secureStorage.getItem(markName(id))) === salt) throw new Error('keychain_duplicate');
    const mode = await getMode();
    if (!mode) throw new Error('biometrics_auth_failed');
    await askDevice(secureStorage.setItem(keyName(id), derivedKey, protection()));
    await secureStorage.setItem(markName(id), salt);
    return { id, enableDerivedKey: true, mode };
  }

  async function get(id: string) {
    const store = await vault.find(id);
    try {
      const derivedKey = await askDevice(secureStorage.getItem(keyName(id), protection()));
      if (!derivedKey) throw new Error('keychain_item_not_found');
      // Fails with "keystore_key_error" when the password has changed since.
      await vault.withOpen(store, { derivedKey }, () => undefined);
      return { id, derivedKey };
    } catch (error) {
      // A key that is lost must not stand in the way of a new one.
      const isPrompt = (error as Error).message.startsWith('biometrics_');
      if (!isPrompt) await forget(id).catch(() => undefined);
      throw error;
    }
  }

  async function forget(id: string) {
    await secureStorage.removeItem(keyName(id));
    await secureStorage.removeItem(markName(id));
    return { id, derivedKey: '' };
  }

  /** For stores that got another password or are gone. A key that can't be removed opens nothing any more. */
  async function forgetStores(stores: Store[]): Promise<void> {
    const ids = stores.flatMap(({ info }) => [info.id, ...info.accounts.map((account) => account.id)]);
    await Promise.all([...new Set(ids)].map((id) => forget(id).catch(() => undefined)));
  }

  return { getMode, cache, get, forget, forgetStores };
}

export type DerivedKeys = ReturnType<typeof createDerivedKeys>;
