import type { ChainType } from '@/base/chainTypes';
import type { KeySource, SubAddress } from '@/native/keyStore/chains/types';
import {
  deriveAccount,
  exportPrivateKey,
  externalAddress,
  isAddressOf,
  readPrivateKey,
  wipe,
} from '../chains';
import { type Engine, newId, newStoreInfo, type StoreLabels } from '../engine';
import { readEthereumKeystore, readUnknownKeystore, writeEthereumKeystore } from '../keystores/ethereum';
import { openTyped } from '../typedPassword';
import type { Store, StoredAccount } from '../vault/vault';
import { encryptXpub } from '../xpub';
import { bitcoinPath, eosPublicKeys, isLegacyChain, openPhrase } from './accounts';
import type {
  EosKeyPair,
  ImportRequest,
  KeystoreRequest,
  MnemonicRequest,
  PrivateKeyImport,
  PrivateKeyRequest,
  WalletAnswer,
  WalletPassword,
} from './types';

export interface FoundWallet {
  store: Store;
  account: StoredAccount;
}

/** The wallet of an id that the older bridge gave out. */
export async function findWallet({ vault }: Engine, id: string): Promise<FoundWallet> {
  const store = await vault.find(id);
  const account = store.info.accounts.find((candidate) => candidate.id === id);
  if (!account) throw new Error('wallet_not_found');
  return { store, account };
}

interface AccountName {
  id: string;
  accountName: string;
  password?: string;
}

export function describeWallet(
  { options }: Engine,
  { info, accountNames }: Store,
  account: StoredAccount,
): WalletAnswer {
  const { id, chainType, path, network, segWit, xpub, publicKeys } = account;
  return {
    id,
    chainType,
    address: accountNames[id] ?? account.address,
    source: info.source,
    createdAt: info.createdAt,
    path,
    network,
    segWit,
    ...(chainType === 'BITCOIN' &&
      xpub && {
        encXPub: encryptXpub(xpub, options.xpubSettings),
        // The main address is the first of its row, so receiving begins with the second.
        externalAddress: externalAddress(account, 1),
      }),
    ...(publicKeys && { publicKeys }),
  };
}

interface WalletSpec {
  chainType: string;
  path?: string;
  network?: string;
  segWit?: string;
}

interface NewWallet extends StoreLabels {
  sources: KeySource[];
  spec: WalletSpec;
  password: string;
  overwrite: boolean;
  accountName?: string;
}

const deriveFirst = (sources: KeySource[], { chainType, path, network, segWit }: WalletSpec) => {
  const [source] = sources;
  if (!source || !isLegacyChain(chainType)) throw new Error('unsupported_chain');
  const spec = { chainType, path, network, segWit };
  const account = deriveAccount(source, spec);
  return chainType === 'EOS' ? { ...account, publicKeys: eosPublicKeys(sources, spec) } : account;
};

export function createWallets(engine: Engine) {
  const { options, vault, derivedKeys } = engine;

  /** Identities come first: their wallets are never imported over. */
  async function findHeld(chainType: string, isSame: (account: StoredAccount, store: Store) => boolean) {
    const held = (await vault.list())
      .filter(({ info }) => info.bridge === 'LEGACY')
      .flatMap((store) => store.info.accounts.map((account) => ({ store, account })))
      .filter(({ store, account }) => account.chainType === chainType && isSame(account, store));
    return held.find(({ store }) => store.info.identity) ?? held[0];
  }

  async function exists(source: KeySource, spec: WalletSpec): Promise<WalletAnswer | null> {
    try {
      const { address, publicKey } = deriveFirst([source], spec);
      const held = await findHeld(spec.chainType, (account) =>
        address ? account.address === address : account.publicKey === publicKey,
      );
      return held ? describeWallet(engine, held.store, held.account) : null;
    } finally {
      wipe(source);
    }
  }

  async function add({ sources, spec, password, overwrite, accountName = '', ...labels }: NewWallet) {
    try {
      const account = deriveFirst(sources, spec);
      const [store, replaced] = await vault.exclusive(async () => {
        // One EOS key may control several accounts: each is a wallet of its own.
        const held = await findHeld(spec.chainType, (other, { accountNames }) => {
          if (account.address) return other.address === account.address;
          const heldName = accountNames[other.id] ?? '';
          return heldName === accountName && (accountName !== '' || other.publicKey === account.publicKey);
        });
        if (held && !overwrite) throw new Error('wallet_exists');
        const old = held?.store.info.identity ? undefined : held?.store;
        const id = old?.info.id ?? newId(engine);
        const info = { ...newStoreInfo(id, 'LEGACY', sources, labels), accounts: [{ ...account, id }] };
        const sealed = await vault.seal(info, sources, password, accountName ? { [id]: accountName } : {});
        await vault.save(sealed);
        return [sealed, old];
      });
      if (replaced) await derivedKeys.forgetStores([replaced]);
      const [stored] = store.info.accounts;
      if (!stored) throw new Error('wallet_not_found');
      return describeWallet(engine, store, stored);
    } finally {
      sources.forEach(wipe);
    }
  }

  const importKeystoreKey = (
    source: KeySource,
    request: Omit<ImportRequest, 'chainType'> & { chainType: ChainType },
  ) => add({ ...request, sources: [source], spec: request });

  return {
    /** What all stores of both bridges hold, for an app that has lost its records of them. */
    listStores: async () =>
      (await vault.list()).map((store) => ({
        bridge: store.info.bridge,
        identity: store.info.identity,
        wallets: store.info.accounts.map((account) => ({
          ...describeWallet(engine, store, account),
          ...(store.info.bridge === 'KPX' && { encXPub: encryptXpub(account.xpub, options.xpubSettings) }),
        })),
      })),

    existsMnemonic: async ({ mnemonic, ...spec }: MnemonicRequest) =>
      exists(await openPhrase(mnemonic), spec),

    importWalletFromMnemonic: async ({ mnemonic, path, ...request }: ImportRequest & MnemonicRequest) =>
      add({ ...request, sources: [await openPhrase(mnemonic)], spec: { ...request, path } }),

    existsPrivateKey: async ({ privateKey, ...spec }: PrivateKeyRequest) =>
      exists(readPrivateKey(privateKey), spec),

    importWalletFromPrivateKey: async ({ privateKey, privateKeys, ...request }: PrivateKeyImport) => {
      const keys = privateKeys ?? (privateKey === undefined ? [] : [privateKey]);
      return add({ ...request, sources: keys.map((key) => readPrivateKey(key)), spec: request });
    },

    existsKeystore: async ({ chainType, keystore, password }: KeystoreRequest) => {
      const source = await openTyped(password, (typed) =>
        readEthereumKeystore(keystore, typed, options.runScrypt),
      );
      return (await exists(source, { chainType })) !== null;
    },

    importWalletFromKeystore: async ({ keystore, ...request }: ImportRequest & KeystoreRequest) =>
      importKeystoreKey(
        await openTyped(request.password, (typed) =>
          readEthereumKeystore(keystore, typed, options.runScrypt),
        ),
        {
          ...request,
          chainType: request.chainType as ChainType,
        },
      ),

    /** Also reads the files of the app's previous major version. */
    tryImportWalletFromUnknownKeystore: async ({
      keystore,
      password,
    }: {
      keystore: string;
      password: string;
    }) => {
      const source = await openTyped(password, (typed) =>
        readUnknownKeystore(keystore, typed, options.runScrypt),
      ).catch((error: Error) => {
        throw error.message === 'password_incorrect' ? new Error('mac_unmatch') : error;
      });
      return importKeystoreKey(source, {
        name: '',
        chainType: 'ETHEREUM',
        password,
        source: 'KEYSTORE',
        overwrite: true,
      });
    },

    exportMnemonic: async ({ id, password }: WalletPassword) =>
      vault.withOpen(await vault.find(id), { password }, ({ sources: [source] }) => {
        if (source.kind !== 'MNEMONIC') throw new Error('wallet_not_found');
        return { mnemonic: source.mnemonic };
      }),

    /** For EOS the wallet's key pairs as a whole. */
    exportPrivateKey: async ({
      id,
      password,
      address,
      derivedPath,
    }: WalletPassword & { address?: string; derivedPath?: string }): Promise<
      { privateKey: string } | EosKeyPair[]
    > => {
      const { store, account } = await findWallet(engine, id);
      return vault.withOpen(store, { password }, ({ sources }) => {
        if (account.chainType === 'EOS') {
          return sources.flatMap((each) =>
            eosPublicKeys([each], account).map(({ publicKey }) => ({
              publicKey,
              privateKey: exportPrivateKey(each, account),
            })),
          );
        }
        const privateKey = exportPrivateKey(sources[0], account, derivedPath);
        const owner = deriveAccount(readPrivateKey(privateKey), account);
        if (address && !isAddressOf(owner, address)) throw new Error('wallet_not_found');
        return { privateKey };
      });
    },

    exportKeystore: async ({ id, password }: WalletPassword) => {
      const { store, account } = await findWallet(engine, id);
      return vault.withOpen(store, { password }, async ({ sources: [source], password: opening }) => {
        if (account.chainType !== 'ETHEREUM') throw new Error('unsupported_chain');
        return { json: await writeEthereumKeystore(source, account, opening, options) };
      });
    },

    /** Null for a wallet that has no path. */
    exportWalletMetadata: async ({ id }: { id: string }) => {
      const { account } = await findWallet(engine, id).catch((error: Error) => {
        const isIdentityWallet = id.includes('.');
        throw isIdentityWallet && error.message === 'your_wallet_data_damaged'
          ? new Error('invalid_identity')
          : error;
      });
      return account.path ? { path: account.path, network: account.network } : null;
    },

    removeWallet: async ({ id, password }: WalletPassword) => {
      const { store, account } = await findWallet(engine, id);
      await vault.exclusive(async () => {
        const current = await vault.find(id);
        await vault.withOpen(current, { password }, (open) => {
          const accounts = current.info.accounts.filter((other) => other.id !== id);
          // An identity outlives its wallets.
          return current.info.identity
            ? vault.save(vault.reseal(open, { ...current.info, accounts }))
            : vault.remove(id);
        });
      });
      await derivedKeys.forgetStores([{ ...store, info: { ...store.info, accounts: [account] } }]);
    },

    verifyPassword: async ({ id, password }: WalletPassword) =>
      vault.withOpen(await vault.find(id), { password }, () => undefined),

    updateEOSWalletAccountName: ({ id, accountName, password }: AccountName) =>
      vault.exclusive(async () => {
        const { store, account } = await findWallet(engine, id);
        // Only the first name of a new key comes without.
        if (password !== undefined) await vault.withOpen(store, { password }, () => undefined);
        if (account.chainType !== 'EOS') throw new Error('unsupported_chain');
        await vault.save({ ...store, accountNames: { ...store.accountNames, [id]: accountName } });
      }),

    /** The keys of the phrase's standard path are the only ones this store ever derives. */
    migrateEOSDerivingToMnemonicPath: async ({ id, password }: WalletPassword) => {
      const { store, account } = await findWallet(engine, id);
      await vault.withOpen(store, { password }, () => undefined);
      if (account.chainType !== 'EOS') throw new Error('unsupported_chain');
      return describeWallet(engine, store, account);
    },

    /** The same wallet id with the addresses of the other type. Switching back gives the old addresses again. */
    switchBTCWalletMode: ({ id, segWit, password }: WalletPassword & { segWit: string }) =>
      vault.exclusive(async () => {
        const { store, account } = await findWallet(engine, id);
        if (account.chainType !== 'BITCOIN') throw new Error('unsupported_chain');
        return vault.withOpen(store, { password }, async (open) => {
          const [source] = open.sources;
          if (segWit === account.segWit) return describeWallet(engine, store, account);
          const path = account.path && (account.otherPath ?? bitcoinPath(account.network, segWit));
          const switched = {
            ...deriveAccount(source, { ...account, segWit, path }),
            id,
            otherPath: account.path,
          };
          const accounts = store.info.accounts.map((other) => (other.id === id ? switched : other));
          const saved = vault.reseal(open, { ...store.info, accounts });
          await vault.save(saved);
          return describeWallet(engine, saved, switched);
        });
      }),

    calcExternalAddress: async ({
      id,
      externalIdx,
    }: {
      id: string;
      externalIdx: number;
    }): Promise<SubAddress> => externalAddress((await findWallet(engine, id)).account, externalIdx),
  };
}
