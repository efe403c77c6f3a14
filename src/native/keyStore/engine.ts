import { bytesToHex } from '@noble/hashes/utils.js';
import type { Account, KeySource } from '@/native/keyStore/chains/types';
import { deriveAccount, isAddressOf, sourceFingerprint } from './chains';
import { createDerivedKeys, type DerivedKeyOptions, type DerivedKeys } from './derivedKeys';
import {
  createVault,
  type Store,
  type StoredAccount,
  type StoreInfo,
  type Vault,
  type VaultOptions,
} from './vault/vault';
import type { XpubSettings } from './xpub';

export interface KeyStoreOptions extends VaultOptions, Omit<DerivedKeyOptions, 'vault'> {
  xpubSettings: XpubSettings;
  /** The distribution channel of the build, such as "googleplay". */
  channel: string;
}

/** What both bridges work with. */
export interface Engine {
  options: KeyStoreOptions;
  vault: Vault;
  derivedKeys: DerivedKeys;
}

export function createEngine(options: KeyStoreOptions): Engine {
  const vault = createVault(options);
  return { options, vault, derivedKeys: createDerivedKeys({ ...options, vault }) };
}

export const newId = ({ options }: Engine) => bytesToHex(options.randomBytes(16));

/** What the caller of an import may choose about a store. */
export interface StoreLabels {
  name?: string;
  source?: string;
}

export function newStoreInfo(
  id: string,
  bridge: StoreInfo['bridge'],
  sources: KeySource[],
  { name = '', source = '' }: StoreLabels,
): StoreInfo {
  const fingerprint = sources.map(sourceFingerprint).join('.');
  const createdAt = Math.round(Date.now() / 1000);
  return { id, bridge, source, name, createdAt, fingerprint, accounts: [] };
}

/**
 * The accounts of a store that is replaced without its password. Nothing has told yet whether they are as they
 * were written, so their addresses come from the secret again.
 */
export const deriveAgain = (source: KeySource, accounts: StoredAccount[]): StoredAccount[] =>
  accounts.map((account) => ({ ...account, ...deriveAccount(source, account) }));

export function findAccount(store: Store, chainType: string, address: string): StoredAccount {
  const account = store.info.accounts.find(
    (candidate) => candidate.chainType === chainType && isAddressOf(candidate, address),
  );
  if (!account) throw new Error('wallet_not_found');
  return account;
}

/** An account derived again takes the place of its older record. */
export function withAccount(accounts: StoredAccount[], account: Account, id: string): StoredAccount[] {
  const isSame = (other: StoredAccount) =>
    other.chainType === account.chainType &&
    other.address === account.address &&
    other.publicKey === account.publicKey;
  return [...accounts.filter((other) => !isSame(other)), { ...account, id }];
}

/** An identity and its phrase on the newer bridge are one thing to the user, with one password. */
const sharePassword = (one: StoreInfo, other: StoreInfo) =>
  one.fingerprint === other.fingerprint &&
  ((one.identity !== undefined && other.bridge === 'KPX') ||
    (other.identity !== undefined && one.bridge === 'KPX'));

export async function changePassword(
  { vault, derivedKeys }: Engine,
  { id, oldPassword, newPassword }: { id: string; oldPassword: string; newPassword: string },
): Promise<void> {
  const changed = await vault.exclusive(async () => {
    const protectAgain = (store: Store) =>
      vault.withOpen(store, { password: oldPassword }, ({ sources }) =>
        vault.seal(store.info, sources, newPassword, store.accountNames),
      );
    const target = await vault.find(id);
    const stores = [await protectAgain(target)];
    for (const store of await vault.list()) {
      if (!sharePassword(target.info, store.info)) continue;
      // One that already has a password of its own keeps it.
      await protectAgain(store).then(
        (sealed) => stores.push(sealed),
        (error: Error) => {
          if (error.message !== 'password_incorrect') throw error;
        },
      );
    }
    await vault.save(...stores);
    return stores;
  });
  await derivedKeys.forgetStores(changed);
}
