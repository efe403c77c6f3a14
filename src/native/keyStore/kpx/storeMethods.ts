import { exportPrivateKey, generateMnemonic, openMnemonic, readPrivateKey } from '../chains';
import { type Engine, findAccount } from '../engine';
import { readSubstrateKeystore, writeSubstrateKeystore } from '../keystores/substrate';
import { openTyped } from '../typedPassword';
import { type Method, method } from './method';
import type { AccountRequest, Stores } from './stores';

const MNEMONIC = 0;
const PRIVATE_KEY = 1;

/** Making, importing, exporting and removing stores. */
export function makeStoreMethods(
  { options, vault, derivedKeys }: Engine,
  stores: Stores,
): Record<string, Method> {
  const { describeAccount, exists, importSource, derive, withAccountOf } = stores;

  const exportKey = (request: AccountRequest & { password: string }) =>
    withAccountOf(request, request, (source, account) => ({
      id: request.id,
      type: PRIVATE_KEY,
      value: exportPrivateKey(source, account),
    }));

  return {
    hd_store_create: method('api.HdStoreCreateParam', 'api.WalletResult', async ({ password, ...labels }) =>
      importSource(await openMnemonic(generateMnemonic(options.randomBytes(16))), password, false, {
        ...labels,
        source: 'MNEMONIC',
      }),
    ),
    hd_store_import: method(
      'api.HdStoreImportParam',
      'api.WalletResult',
      async ({ mnemonic, password, overwrite, ...labels }) =>
        importSource(await openMnemonic(mnemonic), password, overwrite, labels),
    ),
    hd_store_export: method(
      'api.WalletKeyParam',
      'api.KeystoreCommonExportResult',
      async ({ id, password }) =>
        vault.withOpen(await vault.find(id), { password }, ({ sources: [source] }) => {
          if (source.kind !== 'MNEMONIC') throw new Error('wallet_not_found');
          return { id, type: MNEMONIC, value: source.mnemonic };
        }),
    ),
    private_key_store_import: method(
      'api.PrivateKeyStoreImportParam',
      'api.WalletResult',
      ({ privateKey, encoding, password, overwrite, ...labels }) =>
        importSource(readPrivateKey(privateKey, encoding), password, overwrite, {
          ...labels,
          source: 'PRIVATE',
        }),
    ),
    private_key_store_export: method(
      'api.PrivateKeyStoreExportParam',
      'api.KeystoreCommonExportResult',
      async ({ id, password, chainType }) => {
        const { accounts } = (await vault.find(id)).info;
        const address = accounts.find((account) => account.chainType === chainType)?.address ?? '';
        return exportKey({ id, password, chainType, address });
      },
    ),
    export_private_key: method(
      'api.ExportPrivateKeyParam',
      'api.KeystoreCommonExportResult',
      ({ mainAddress, ...request }) => exportKey({ ...request, address: mainAddress }),
    ),
    substrate_keystore_import: method(
      'transaction.SubstrateKeystoreParam',
      'api.WalletResult',
      async ({ keystore, password, overwrite }) =>
        importSource(
          await openTyped(password, (typed) => readSubstrateKeystore(keystore, typed, options.runScrypt)),
          password,
          overwrite,
          {
            source: 'KEYSTORE',
          },
        ),
    ),
    substrate_keystore_export: method(
      'api.ExportPrivateKeyParam',
      'transaction.ExportSubstrateKeystoreResult',
      ({ mainAddress, ...request }) =>
        withAccountOf({ ...request, address: mainAddress }, request, async (source, account, password) => ({
          keystore: await writeSubstrateKeystore(source, account, password, options),
        })),
    ),
    substrate_keystore_exists: method(
      'transaction.SubstrateKeystoreParam',
      'api.KeystoreCommonExistsResult',
      async ({ keystore, password }) =>
        exists(
          await openTyped(password, (typed) => readSubstrateKeystore(keystore, typed, options.runScrypt)),
        ),
    ),
    keystore_common_exists: method(
      'api.KeystoreCommonExistsParam',
      'api.KeystoreCommonExistsResult',
      async ({ type, value, encoding }) =>
        exists(type === MNEMONIC ? await openMnemonic(value) : readPrivateKey(value, encoding)),
    ),
    keystore_common_derive: method(
      'api.KeystoreCommonDeriveParam',
      'api.AccountsResponse',
      ({ id, password, derivations }) => derive(id, password, derivations),
    ),
    keystore_common_accounts: method(
      'api.KeystoreCommonAccountsParam',
      'api.AccountsResponse',
      async ({ id }) => ({
        accounts: (await vault.find(id)).info.accounts.map(describeAccount),
      }),
    ),
    keystore_common_verify: method('api.WalletKeyParam', 'api.Response', async ({ id, password }) => {
      await vault.withOpen(await vault.find(id), { password }, () => undefined);
      return { isSuccess: true };
    }),
    keystore_common_delete: method('api.WalletKeyParam', 'api.Response', async ({ id, password }) => {
      const store = await vault.exclusive(async () => {
        const found = await vault.find(id);
        await vault.withOpen(found, { password }, () => vault.remove(id));
        return found;
      });
      await derivedKeys.forgetStores([store]);
      return { isSuccess: true };
    }),
    get_public_key: method('api.PublicKeyParam', 'api.PublicKeyResult', async (request) => {
      const { publicKey } = findAccount(await vault.find(request.id), request.chainType, request.address);
      return { ...request, publicKey };
    }),
  };
}
