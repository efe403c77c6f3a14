/*
 * Connects typed calls to the native key store, which exchanges encoded messages. Two tables name
 * the message types of each method and, for `sign_tx`, of each chain; the parameter and result
 * types are derived from them, so table and types can't drift apart. A call looks up its codec, is
 * then encoded, sent and decoded by the shared native call helpers, and is refused before sending
 * when no table has an entry.
 */
import { nativeModule } from '@/native';
import {
  decodeMessage,
  encodeMessage,
  type Message,
  type MessageInput,
  type MessageName,
} from '@/native/keyStore/kpx/messages';
import { type Codec, callMethod, findIn, type NativeApi, sendAction } from './nativeCall';

/**
 * A tuple of message names: the parameters, the result and, for signing, what the parameters'
 * `input` holds.
 */
type KeyStoreCodec = Codec<MessageName>;

/**
 * The keys are the method names sent to the native side. `as const` keeps the message names
 * literal, which the types below rely on, while `satisfies` checks that each is a known message.
 */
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
} as const satisfies Record<string, KeyStoreCodec>;

/**
 * Shared by the chains whose transactions have the same messages; a change here affects all of
 * them.
 */
const bitcoinLike = [
  'api.SignParam',
  'transaction.BtcForkSignedTxOutput',
  'transaction.BtcForkTxInput',
] as const;
const substrate = ['api.SignParam', 'transaction.SubstrateTxOut', 'transaction.SubstrateRawTxIn'] as const;

/** The messages of "sign_tx" by chain type. */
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
} as const satisfies Record<string, KeyStoreCodec>;

type Methods = typeof methods;
type Transactions = typeof transactions;

/** Only the signer calls these. */
type SigningMethod = 'tron_sign_msg' | 'zksync_sign_musig';
/**
 * Leaves the signing methods out, so that ordinary callers of `callKeyStore` can't name them;
 * `sign_tx` is not in the table to begin with.
 */
export type KeyStoreMethod = Exclude<keyof Methods, SigningMethod>;
/**
 * Position 0 of the tuple is what goes in, position 1 what comes back.
 */
export type KeyStoreParams<Method extends keyof Methods> = MessageInput<Methods[Method][0]>;
export type KeyStoreResult<Method extends keyof Methods> = Message<Methods[Method][1]>;

/** Whose key signs, and with what it is unlocked. */
type Signer = Omit<MessageInput<'api.SignParam'>, 'chainType' | 'input'>;

/** The chains whose transactions this key store signs, what it takes of them and what it answers. */
export type SigningChain = keyof Transactions;
/**
 * Position 2 is the type of `input`, so a chain without a third entry would not compile here.
 */
export type TransactionInput<Chain extends SigningChain> = MessageInput<Transactions[Chain][2]>;
export type SignedTransaction<Chain extends SigningChain> = Message<Transactions[Chain][1]>;

/** The type of `callKeyStore` for the methods that sign. */
export interface SigningCall {
  (
    method: 'zksync_sign_musig',
    params: KeyStoreParams<'zksync_sign_musig'>,
  ): Promise<KeyStoreResult<'zksync_sign_musig'>>;
  (
    method: 'tron_sign_msg',
    params: Signer & { chainType: 'TRON'; input: MessageInput<'transaction.TronMessageInput'> },
  ): Promise<KeyStoreResult<'tron_sign_msg'>>;
  /**
   * The chain type given in the parameters fixes `Chain`, and with it both the accepted input and
   * the result: FILECOIN takes an unsigned message and yields a signed one.
   */
  <Chain extends SigningChain>(
    method: 'sign_tx',
    params: Signer & { chainType: Chain; input: TransactionInput<Chain> },
  ): Promise<SignedTransaction<Chain>>;
}

/**
 * Chooses by chain type for `sign_tx` and by method name otherwise, so `tron_sign_msg` is found
 * without regard to its chain type. Unknown names throw the refusal.
 */
function findCodec(method: string, chainType: unknown): KeyStoreCodec {
  const refusal = 'velmora_does_not_support_this_method';
  // The chain type comes untyped from the parameters; a missing one becomes the string
  // "undefined", which has no entry and is refused.
  if (method === 'sign_tx') return findIn<KeyStoreCodec>(transactions, String(chainType), refusal);
  return findIn<KeyStoreCodec>(methods, method, refusal);
}

/**
 * What the shared call helpers need to know about this module: the message that wraps a request,
 * the one that failures arrive in, and how to encode, decode and send.
 */
const keyStore: NativeApi<MessageName> = {
  actionName: 'api.KpxAction',
  failureName: 'api.Response',
  encodeMessage,
  decodeMessage,
  // The native module is looked up at each call, not when this module loads.
  call: (message) => nativeModule('KpxAPI').callKpxApi(message),
};

/** Runs a method of the key store; its failures are errors whose message is the key store's text. */
export async function callKeyStore<Method extends KeyStoreMethod>(
  method: Method,
  params: KeyStoreParams<Method>,
): Promise<KeyStoreResult<Method>> {
  // Most parameter types have no `chainType`, hence the cast. At run time this also serves the
  // signing calls, which `SigningCall` describes.
  const codec = findCodec(method, (params as { chainType?: unknown }).chainType);
  return (await callMethod(keyStore, codec, method, params)) as KeyStoreResult<Method>;
}

/** Calls a method whose outcome doesn't matter. */
const notify = async (method: string): Promise<void> => {
  // The empty `param` carries no message type. Failures are dropped, so callers can't tell from
  // the promise whether the method succeeded.
  await sendAction(keyStore, { method, param: {} }).catch(() => undefined);
};

/** Lets the key store find out which stores it holds. */
export const scanKeystores = (): Promise<void> => notify('scan_keystores');

/**
 * Resolves without the mode; it only triggers the check.
 */
export const checkBiometricMode = (): Promise<void> => notify('check_biometric_mode');
