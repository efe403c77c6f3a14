/*
 * Builds a key store whose disk and secure storage are maps in memory, so that tests can read,
 * edit and break what it keeps. `testKeyStore` puts the two together and adds `call`, which packs
 * a request for the newer bridge and unpacks its answer. A test may pass in its own storages to
 * let several key stores share one.
 */
import { randomBytes } from 'node:crypto';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import type { BiometricMode } from '@/platform/biometricsTypes';
import type { KeyValueStorage } from '@/platform/keyValueStorageTypes';
import { createKeyStore } from './createKeyStore';
import {
  decodeMessage,
  encodeMessage,
  type Message,
  type MessageInput,
  type MessageName,
} from './kpx/messages';
import { scryptHere } from './vault/scrypt';

export const PHRASE = 'test test test test test test test test test test test junk';
export const PASSWORD = 'correct horse battery';
export const xpubSettings = {
  xpubCommonKey: '000102030405060708090a0b0c0d0e0f',
  xpubCommonIv: 'f0f1f2f3f4f5f6f7f8f9fafbfcfdfeff',
};

/** A storage in memory that can fail from its n-th write on, as a phone that dies or a full disk does. */
export function memoryStorage(entries = new Map<string, string>()) {
  let writesLeft = Number.POSITIVE_INFINITY;
  // The check comes before the change, so a failed write alters nothing. Being async, it turns the
  // throw into a rejection. After `failAfter(2)` two writes pass and the third and later ones are
  // refused.
  const write = async (change: () => void) => {
    if (writesLeft <= 0) throw new Error('disk full');
    writesLeft -= 1;
    change();
  };
  const storage: KeyValueStorage = {
    getItem: async (key) => entries.get(key) ?? null,
    setItem: (key, value) => write(() => entries.set(key, value)),
    removeItem: (key) => write(() => entries.delete(key)),
    getAllKeys: async () => [...entries.keys()],
    multiGet: async (keys) => keys.map((key) => [key, entries.get(key) ?? null]),
    // The pairs go in as one write: they count once and land together or not at all.
    multiSet: (pairs) =>
      write(() => {
        for (const [key, value] of pairs) entries.set(key, value);
      }),
    multiRemove: (keys) =>
      write(() => {
        for (const key of keys) entries.delete(key);
      }),
    clear: () => write(() => entries.clear()),
  };
  return {
    entries,
    storage,
    failAfter: (writes: number) => {
      writesLeft = writes;
    },
  };
}

/** The device's own store. `answer` is what its prompt gives. */
export function memorySecureStorage() {
  const entries = new Map<string, { value: string; isProtected: boolean }>();
  const device = { answer: '', mode: 'fingerprint' as BiometricMode, prompts: 0 };
  const prompt = (isProtected: boolean) => {
    if (!isProtected) return;
    // Counted before the outcome is known, so refused prompts count too.
    device.prompts += 1;
    if (device.answer) throw new Error(device.answer);
  };
  return {
    entries,
    device,
    biometrics: { getBiometricMode: async () => device.mode },
    secureStorage: {
      getItem: async (key: string) => {
        const entry = entries.get(key);
        if (entry) prompt(entry.isProtected);
        return entry?.value ?? null;
      },
      setItem: async (key: string, value: string, options: { requireAuthentication?: boolean } = {}) => {
        const isProtected = options.requireAuthentication ?? false;
        // The prompt comes first, so a refusal leaves the former entry as it was.
        prompt(isProtected);
        entries.set(key, { value, isProtected });
      },
      removeItem: async (key: string) => {
        entries.delete(key);
      },
    },
  };
}

/**
 * A union of pairs, so a name goes only with its own message type; one object type with two unions
 * would let them mix.
 */
type Input = { [Name in MessageName]: { name: Name; message: MessageInput<Name> } }[MessageName];

/** A key store over memory, with the calls of the newer bridge as the app makes them. */
export function testKeyStore({
  disk = memoryStorage(),
  safe = memorySecureStorage(),
  cost = { N: 2, r: 8, p: 1 },
} = {}) {
  const { KpxAPI, WalletAPI } = createKeyStore({
    ...disk,
    ...safe,
    randomBytes: (length) => new Uint8Array(randomBytes(length)),
    biometricPrompt: () => 'Confirm',
    runScrypt: scryptHere,
    cost,
    xpubSettings,
    channel: 'googleplay',
  });

  async function call<Param extends MessageName, Result extends MessageName>(
    method: string,
    [paramName, resultName]: readonly [Param, Result],
    param: MessageInput<Param>,
    input?: Input,
  ): Promise<Message<Result>> {
    // Three messages are nested: the input goes into the param, the param into the action, and the
    // action travels as hex. Without an input the param is encoded as it is.
    const any = input && { type_url: input.name, value: encodeMessage(input.name, input.message as never) };
    const value = encodeMessage(paramName, any ? { ...param, input: any } : param);
    const action = encodeMessage('api.KpxAction', { method, param: { type_url: paramName, value } });
    try {
      return decodeMessage(resultName, hexToBytes(await KpxAPI.callKpxApi(bytesToHex(action))));
    } catch (error) {
      // The bridge rejects with a hex-encoded `api.Response` as the error's message. Unpacking it
      // here lets tests match plain codes such as 'password_incorrect'.
      throw new Error(decodeMessage('api.Response', hexToBytes((error as Error).message)).error);
    }
  }

  return { disk, safe, KpxAPI, WalletAPI, call };
}

/**
 * Pairs of request and result type for `call`. `as const` keeps the names as literals; as plain
 * strings they would not fit its type parameters.
 */
export const messages = {
  importPhrase: ['api.HdStoreImportParam', 'api.WalletResult'],
  importKey: ['api.PrivateKeyStoreImportParam', 'api.WalletResult'],
  exists: ['api.KeystoreCommonExistsParam', 'api.KeystoreCommonExistsResult'],
  derive: ['api.KeystoreCommonDeriveParam', 'api.AccountsResponse'],
  accounts: ['api.KeystoreCommonAccountsParam', 'api.AccountsResponse'],
  password: ['api.WalletKeyParam', 'api.Response'],
  exportStore: ['api.WalletKeyParam', 'api.KeystoreCommonExportResult'],
  exportKey: ['api.ExportPrivateKeyParam', 'api.KeystoreCommonExportResult'],
} as const;
