/*
 * Calls the native key store with protobuf messages written as hex. `callKeyStore` finds the
 * message types for a method in the tables, packs the parameters into an action, sends it and
 * decodes the answer with the type from the same entry. The tables also drive the TypeScript
 * types, so parameters and results follow from the method's name. Every call goes through `send`,
 * which turns native failures into errors with a readable text, while `notify` drops them.
 */
import { bytesToHex, hexToBytes } from '@noble/hashes/utils';
import { nativeModule } from '@/native';
import {
  decodeMessage,
  encodeMessage,
  type Message,
  type MessageInput,
  type MessageName,
} from '@/native/keyStore/kpx/messages';

/**
 * With a third name, the parameter's `input` is packed as a message of that type before the
 * parameter itself is encoded; without one, the fields are encoded as they are.
 */
type Codec = readonly [param: MessageName, result: MessageName, input?: MessageName];

/** The messages that each method takes and answers; the third is the one inside `input`. */
const methods = {
  hd_store_create: ['api.HdStoreCreateParam', 'api.WalletResult'],
  hd_store_import: ['api.HdStoreImportParam', 'api.WalletResult'],
  hd_store_export: ['api.WalletKeyParam', 'api.KeystoreCommonExportResult'],
  private_key_store_import: ['api.PrivateKeyStoreImportParam', 'api.WalletResult'],
  private_key_store_export: ['api.PrivateKeyStoreExportParam', 'api.KeystoreCommonExportResult'],
  export_private_key: ['api.ExportPrivateKeyParam', 'api.KeystoreCommonExportResult'],
  substrate_keystore_import: ['transaction.SubstrateKeystoreParam', 'api.WalletResult'],
  substrate_keystore_export: ['api.ExportPrivateKeyParam', 'transaction.ExportSubstrateKeystoreResult'],
  substrate_keystore_exists: ['transaction.SubstrateKeystoreParam', 'api.KeystoreCommonExistsResult'],
  keystore_common_exists: ['api.KeystoreCommonExistsParam', 'api.KeystoreCommonExistsResult'],
  keystore_common_derive: ['api.KeystoreCommonDeriveParam', 'api.AccountsResponse'],
  keystore_common_accounts: ['api.KeystoreCommonAccountsParam', 'api.AccountsResponse'],
  keystore_common_verify: ['api.WalletKeyParam', 'api.Response'],
  keystore_common_delete: ['api.WalletKeyParam', 'api.Response'],
  get_public_key: ['api.PublicKeyParam', 'api.PublicKeyResult'],
  cache_derived_key: ['api.WalletKeyParam', 'api.CacheDerivedKeyResult'],
  get_derived_key: ['api.WalletId', 'api.DerivedKeyResult'],
  delete_derived_key: ['api.WalletId', 'api.DerivedKeyResult'],
  tron_sign_msg: ['api.SignParam', 'transaction.TronMessageOutput', 'transaction.TronMessageInput'],
  zksync_private_key_from_seed: ['api.ZksyncPrivateKeyFromSeedParam', 'api.ZksyncPrivateKeyFromSeedResult'],
  zksync_private_key_to_pubkey_hash: [
    'api.ZksyncPrivateKeyToPubkeyHashParam',
    'api.ZksyncPrivateKeyToPubkeyHashResult',
  ],
  zksync_sign_musig: ['api.ZksyncSignMusigParam', 'api.ZksyncSignMusigResult'],
} as const satisfies Record<string, Codec>;

const bitcoinLike = [
  'api.SignParam',
  'transaction.BtcForkSignedTxOutput',
  'transaction.BtcForkTxInput',
] as const;
const substrate = ['api.SignParam', 'transaction.SubstrateTxOut', 'transaction.SubstrateRawTxIn'] as const;

/** As above for "sign_tx", by chain type. */
const transactions = {
  BITCOIN: bitcoinLike,
  LITECOIN: bitcoinLike,
  BITCOINCASH: bitcoinLike,
  TRON: ['api.SignParam', 'transaction.TronTxOutput', 'transaction.TronTxInput'],
  NERVOS: ['api.SignParam', 'transaction.CkbTxOutput', 'transaction.CkbTxInput'],
  KUSAMA: substrate,
  POLKADOT: substrate,
  FILECOIN: ['api.SignParam', 'transaction.SignedMessage', 'transaction.UnsignedMessage'],
  TEZOS: ['api.SignParam', 'transaction.TezosTxOut', 'transaction.TezosRawTxIn'],
} as const satisfies Record<string, Codec>;

/**
 * The chain is known only at run time, so "sign_tx" is typed as the union of the chains' entries
 * and its result as the union of their outputs.
 */
type Methods = typeof methods & { sign_tx: (typeof transactions)[keyof typeof transactions] };
export type KeyStoreMethod = keyof Methods;
export type KeyStoreResult<Method extends KeyStoreMethod> = Message<Methods[Method][1]>;

/** A signing request carries its chain's input as a record; the other methods take their message's fields. */
export type KeyStoreParams<Method extends KeyStoreMethod> = Method extends 'sign_tx' | 'tron_sign_msg'
  ? Omit<MessageInput<'api.SignParam'>, 'input'> & { input: object }
  : MessageInput<Methods[Method][0]>;

const UNSUPPORTED = 'velmora_does_not_support_this_method';
/** The answer "no": `isExists` false and no id. */
const NOT_HELD = '08001200';

/**
 * "sign_tx" is looked up by chain and any other method by its own name: "sign_tx" with "TRON"
 * gives the Tron entry, while a missing chain type is looked up as "undefined" and refused.
 */
function findCodec(method: string, chainType: unknown): Codec {
  const [table, name] = method === 'sign_tx' ? [transactions, String(chainType)] : [methods, method];
  // Only own properties count, so an inherited name such as "constructor" is refused too. This
  // happens before anything is encoded or sent.
  if (!Object.hasOwn(table, name)) throw new Error(UNSUPPORTED);
  return (table as Record<string, Codec>)[name] as Codec;
}

/**
 * `type_url` is the bare message name, without the usual "type.googleapis.com/" in front.
 */
const pack = (name: MessageName, record: object) => ({
  type_url: name,
  value: encodeMessage(name, record as MessageInput<typeof name>),
});

/** A failure's message is the hex text of an `api.Response`; one that isn't may repeat what was sent. */
function toError(failure: unknown): Error {
  try {
    // Text that isn't hex, bytes that can't be decoded and a failure without a message throw here
    // and end in the general error.
    const { error } = decodeMessage('api.Response', hexToBytes((failure as Error).message));
    // A response that decodes but names no error gets the general text as well.
    if (error) return new Error(error);
  } catch {
    // Told below.
  }
  return new Error('unexpected_error_occurred');
}

async function send(action: MessageInput<'api.KpxAction'>): Promise<string> {
  // Encoding stands before the `try`, so an error in the parameters keeps its own message instead
  // of being read as a native failure.
  const message = bytesToHex(encodeMessage('api.KpxAction', action));
  try {
    // The `await` is needed: returning the bare promise would let its rejection pass by the
    // `catch`.
    return await nativeModule('KpxAPI').callKpxApi(message);
  } catch (failure) {
    throw toError(failure);
  }
}

/** Runs a method of the key store; its failures are errors whose message is the key store's text. */
export async function callKeyStore<Method extends KeyStoreMethod>(
  method: Method,
  params: KeyStoreParams<Method>,
): Promise<KeyStoreResult<Method>> {
  const { chainType, input } = params as { chainType?: unknown; input?: object };
  const [paramName, resultName, inputName] = findCodec(method, chainType);
  // The nested input has to be packed first, because the outer message holds it as type name and
  // bytes. The spread makes a new object, so the caller's `params` keeps its plain `input`.
  const param = inputName ? { ...params, input: pack(inputName, input ?? {}) } : params;
  const answer = await send({ method, param: pack(paramName, param) });
  // Only this method has an empty answer replaced, by the "no" above; for the others it is decoded
  // as it came.
  const hex = method === 'keystore_common_exists' ? answer || NOT_HELD : answer;
  return decodeMessage(resultName, hexToBytes(hex)) as KeyStoreResult<Method>;
}

/** Calls a method whose outcome doesn't matter. */
const notify = async (method: string): Promise<void> => {
  // These methods aren't in the tables, so they skip `callKeyStore` and go with an empty
  // parameter. The answer is ignored, and the `catch` keeps a failure from rejecting the returned
  // promise.
  await send({ method, param: {} }).catch(() => undefined);
};

/** Lets the key store find out which stores it holds. */
export const scanKeystores = (): Promise<void> => notify('scan_keystores');

export const checkBiometricMode = (): Promise<void> => notify('check_biometric_mode');
