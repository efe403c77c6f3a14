import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import type { AccountSpec, KeySource, TxInputs } from '@/native/keyStore/chains/types';
import {
  deriveAccount,
  exportPrivateKey,
  generateMnemonic,
  openMnemonic,
  readPrivateKey,
  signMessage,
  signTransaction,
  sourceFingerprint,
  wipe,
  zksyncPrivateKeyFromSeed,
  zksyncPrivateKeyToPubkeyHash,
  zksyncSignMusig,
} from '../chains';
import {
  deriveAgain,
  type Engine,
  findAccount,
  newStoreInfo,
  type StoreLabels,
  withAccount,
} from '../engine';
import { toFailure } from '../errors';
import { readSubstrateKeystore, writeSubstrateKeystore } from '../keystores/substrate';
import type { Credentials, Store, StoredAccount } from '../vault/vault';
import { encryptXpub } from '../xpub';
import { decodeMessage, encodeMessage, type Message, type MessageInput, type MessageName } from './messages';

const MNEMONIC = 0;
const PRIVATE_KEY = 1;
const UNSUPPORTED = 'velmora_does_not_support_this_method';

type Method = (param: Message<'google.protobuf.Any'>) => Promise<Uint8Array>;

/** A method over its messages. */
function method<Param extends MessageName, Result extends MessageName>(
  paramName: Param,
  resultName: Result,
  run: (param: Message<Param>) => MessageInput<Result> | Promise<MessageInput<Result>>,
): Method {
  return async ({ type_url, value }) => {
    if (type_url !== paramName) throw new Error(UNSUPPORTED);
    return encodeMessage(resultName, await run(decodeMessage(paramName, value)));
  };
}

function decodeInput<Name extends MessageName>(
  name: Name,
  input: Message<'google.protobuf.Any'> | null,
): Message<Name> {
  if (input?.type_url !== name) throw new Error(UNSUPPORTED);
  return decodeMessage(name, input.value);
}

type ChainSigner = (
  source: KeySource,
  account: StoredAccount,
  input: Message<'google.protobuf.Any'> | null,
) => Uint8Array;

const transaction =
  (inputName: MessageName, outputName: MessageName): ChainSigner =>
  (source, account, input) => {
    const message: unknown = decodeInput(inputName, input);
    const output: unknown = signTransaction(source, account, message as TxInputs[keyof TxInputs]);
    return encodeMessage(outputName, output as MessageInput<typeof outputName>);
  };

const transactions: Record<string, ChainSigner> = {
  BITCOIN: transaction('transaction.BtcForkTxInput', 'transaction.BtcForkSignedTxOutput'),
  LITECOIN: transaction('transaction.BtcForkTxInput', 'transaction.BtcForkSignedTxOutput'),
  BITCOINCASH: transaction('transaction.BtcForkTxInput', 'transaction.BtcForkSignedTxOutput'),
  TRON: transaction('transaction.TronTxInput', 'transaction.TronTxOutput'),
  NERVOS: transaction('transaction.CkbTxInput', 'transaction.CkbTxOutput'),
  KUSAMA: transaction('transaction.SubstrateRawTxIn', 'transaction.SubstrateTxOut'),
  POLKADOT: transaction('transaction.SubstrateRawTxIn', 'transaction.SubstrateTxOut'),
  FILECOIN: transaction('transaction.UnsignedMessage', 'transaction.SignedMessage'),
  TEZOS: transaction('transaction.TezosRawTxIn', 'transaction.TezosTxOut'),
};

export function createKpxBridge(engine: Engine) {
  const { options, vault, derivedKeys } = engine;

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
        if (!source) throw new Error('wallet_not_found');
        const derived = derivations.map((spec) => ({ ...deriveAccount(source, spec as AccountSpec), id }));
        const accounts = derived.reduce((all, account) => withAccount(all, account, id), store.info.accounts);
        await vault.save(vault.reseal(open, { ...store.info, accounts }));
        return { accounts: derived.map(describeAccount) };
      });
    });

  /** Lends the secret and the account that a request names. */
  async function withAccountOf<Result>(
    request: { id: string; chainType: string; address: string },
    credentials: Credentials,
    work: (source: KeySource, account: StoredAccount) => Result | Promise<Result>,
  ): Promise<Result> {
    const store = await vault.find(request.id);
    const account = findAccount(store, request.chainType, request.address);
    return vault.withOpen(store, credentials, ({ sources: [source] }) => {
      if (!source) throw new Error('wallet_not_found');
      return work(source, account);
    });
  }

  const exportKey = (request: { id: string; chainType: string; address: string; password: string }) =>
    withAccountOf(request, request, (source, account) => ({
      id: request.id,
      type: PRIVATE_KEY,
      value: exportPrivateKey(source, account),
    }));

  const signTx: Method = async (param) => {
    const { input, ...request } = decodeInput('api.SignParam', param);
    const sign = transactions[request.chainType];
    if (!sign) throw new Error(UNSUPPORTED);
    return withAccountOf(request, request, (source, account) => sign(source, account, input));
  };

  const methods: Record<string, Method> = {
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
          if (source?.kind !== 'MNEMONIC') throw new Error('wallet_not_found');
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
          await readSubstrateKeystore(keystore, password, options.runScrypt),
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
        withAccountOf({ ...request, address: mainAddress }, request, async (source, account) => ({
          keystore: await writeSubstrateKeystore(source, account, request.password, options),
        })),
    ),
    substrate_keystore_exists: method(
      'transaction.SubstrateKeystoreParam',
      'api.KeystoreCommonExistsResult',
      async ({ keystore, password }) =>
        exists(await readSubstrateKeystore(keystore, password, options.runScrypt)),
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
    cache_derived_key: method('api.WalletKeyParam', 'api.CacheDerivedKeyResult', derivedKeys.cache),
    get_derived_key: method('api.WalletId', 'api.DerivedKeyResult', ({ id }) => derivedKeys.get(id)),
    delete_derived_key: method('api.WalletId', 'api.DerivedKeyResult', ({ id }) => derivedKeys.forget(id)),
    sign_tx: signTx,
    tron_sign_msg: method('api.SignParam', 'transaction.TronMessageOutput', ({ input, ...request }) =>
      withAccountOf(request, request, (source, account) => ({
        signature: signMessage(source, account, decodeInput('transaction.TronMessageInput', input)),
      })),
    ),
    zksync_private_key_from_seed: method(
      'api.ZksyncPrivateKeyFromSeedParam',
      'api.ZksyncPrivateKeyFromSeedResult',
      ({ seed }) => ({ privKey: zksyncPrivateKeyFromSeed(seed) }),
    ),
    zksync_private_key_to_pubkey_hash: method(
      'api.ZksyncPrivateKeyToPubkeyHashParam',
      'api.ZksyncPrivateKeyToPubkeyHashResult',
      ({ privKey }) => ({ pubKeyHash: zksyncPrivateKeyToPubkeyHash(privKey) }),
    ),
    zksync_sign_musig: method(
      'api.ZksyncSignMusigParam',
      'api.ZksyncSignMusigResult',
      ({ privKey, bytes }) => ({
        signature: zksyncSignMusig(privKey, bytes),
      }),
    ),
    // Nothing is cached that a scan could refresh; a change that was cut short is completed.
    scan_keystores: async () => {
      await vault.exclusive(vault.finishJournal);
      return encodeMessage('api.Response', { isSuccess: true });
    },
    check_biometric_mode: async () =>
      encodeMessage('api.BiometricModeResult', { mode: await derivedKeys.getMode() }),
  };

  return {
    /**
     * Takes the hex text of an `api.KpxAction` and answers that of the method's result. A failure's message is
     * the hex text of an `api.Response`.
     */
    async callKpxApi(action: string): Promise<string> {
      try {
        const { method: name, param } = decodeMessage('api.KpxAction', hexToBytes(action));
        const run = Object.hasOwn(methods, name) ? methods[name] : undefined;
        if (!run) throw new Error(UNSUPPORTED);
        return bytesToHex(await run(param ?? { type_url: '', value: new Uint8Array() }));
      } catch (error) {
        const response = { isSuccess: false, error: toFailure(error).message };
        throw new Error(bytesToHex(encodeMessage('api.Response', response)));
      }
    },
  };
}
