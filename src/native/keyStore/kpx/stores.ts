import type { AccountSpec, KeySource } from '@/native/keyStore/chains/types';
import { deriveAccount, sourceFingerprint, wipe } from '../chains';
import {
  deriveAgain,
  type Engine,
  findAccount,
  newStoreInfo,
  type StoreLabels,
  withAccount,
} from '../engine';
import type { Credentials, Store, StoredAccount } from '../vault/vault';
import { encryptXpub } from '../xpub';
import type { Message } from './messages';

/** An account as requests name it. */
export interface AccountRequest {
  id: string;
  chainType: string;
  address: string;
}

/** The stores of this bridge, each with one phrase or key. */
export function makeStores({ options, vault, derivedKeys }: Engine) {
  const describeAccount = (account: StoredAccount) => ({
    chainType: account.chainType,
    address: account.address,
    path: account.path,
    extendedXpubKey: encryptXpub(account.xpub, options.xpubSettings),
  });

  const describeStore = ({ info }: Store) => ({ ...info, accounts: info.accounts.map(describeAccount) });

  // The id grows out of the secret: the same phrase or key has the same one, also after it was removed.
  async function findHeld(source: KeySource): Promise<Store | undefined> {
    const id = sourceFingerprint(source);
    wipe(source);
    return (await vault.list()).find(({ info }) => info.id === id);
  }

  async function exists(source: KeySource) {
    const held = await findHeld(source);
    return { isExists: held !== undefined, id: held?.info.id ?? '' };
  }

  /** Over a held store the new password counts; the accounts derived before stay usable. */
  async function importSource(source: KeySource, password: string, overwrite: boolean, labels: StoreLabels) {
    const id = sourceFingerprint(source);
    try {
      const [store, held] = await vault.exclusive(async () => {
        const existing = (await vault.list()).find(({ info }) => info.id === id);
        if (existing && !overwrite) throw new Error('wallet_exists');
        const info = newStoreInfo(id, 'KPX', [source], labels);
        const accounts = deriveAgain(source, existing?.info.accounts ?? []);
        const sealed = await vault.seal({ ...info, accounts }, [source], password);
        await vault.save(sealed);
        return [sealed, existing];
      });
      if (held) await derivedKeys.forgetStores([held]);
      return describeStore(store);
    } finally {
      wipe(source);
    }
  }

  const derive = (
    id: string,
    password: string,
    derivations: Message<'api.KeystoreCommonDeriveParam.Derivation'>[],
  ) =>
    vault.exclusive(async () => {
      const store = await vault.find(id);
      return vault.withOpen(store, { password }, async (open) => {
        const [source] = open.sources;
        const derived = derivations.map((spec) => ({ ...deriveAccount(source, spec as AccountSpec), id }));
        const accounts = derived.reduce((all, account) => withAccount(all, account, id), store.info.accounts);
        await vault.save(vault.reseal(open, { ...store.info, accounts }));
        return { accounts: derived.map(describeAccount) };
      });
    });

  /** Lends the secret and the account that a request names. */
  async function withAccountOf<Result>(
    request: AccountRequest,
    credentials: Credentials,
    work: (source: KeySource, account: StoredAccount, password: string) => Result | Promise<Result>,
  ): Promise<Result> {
    const store = await vault.find(request.id);
    const account = findAccount(store, request.chainType, request.address);
    return vault.withOpen(store, credentials, ({ sources: [source], password }) =>
      work(source, account, password),
    );
  }

  return { describeAccount, exists, importSource, derive, withAccountOf };
}

export type Stores = ReturnType<typeof makeStores>;
