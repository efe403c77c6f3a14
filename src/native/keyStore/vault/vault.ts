import { xchacha20poly1305 } from '@noble/ciphers/chacha.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { toPlainCharacters } from '@/base/text';
import type { Account, KeySource } from '@/native/keyStore/chains/types';
import type { KeyValueStorage } from '@/platform/keyValueStorageTypes';
import { packSource, unpackSource, wipe } from '../chains';
import { openTyped } from '../typedPassword';
import type { RunScrypt, ScryptCost } from './scrypt';

export interface StoredAccount extends Account {
  /** The id under which the older bridge knows this account. */
  id: string;
  /** Bitcoin: the path this wallet had before its address type was switched. */
  otherPath?: string;
}

/** What lies open in a store. All of it is bound to the secret: a change is noticed. */
export interface StoreInfo {
  id: string;
  bridge: 'KPX' | 'LEGACY';
  source: string;
  name: string;
  /** Seconds since the epoch. */
  createdAt: number;
  /** Equal for stores of the same phrase or key. */
  fingerprint: string;
  accounts: StoredAccount[];
  identity?: { identifier: string; ipfsId: string; network: string; segWit: string };
}

export interface Store {
  info: StoreInfo;
  kdf: ScryptCost & { salt: string };
  nonce: string;
  secret: string;
  /** EOS account names by account id. They may change without the password, so the secret doesn't bind them. */
  accountNames: Record<string, string>;
}

/** A password, or the key that biometric signing keeps in its place. */
export interface Credentials {
  password?: string;
  derivedKey?: string;
}

export interface OpenStore {
  store: Store;
  key: Uint8Array;
  /** One, but for EOS wallets that were imported with several keys. */
  sources: [KeySource, ...KeySource[]];
  /** The one that has opened it. */
  password: string;
}

export interface VaultOptions {
  storage: KeyValueStorage;
  randomBytes: (length: number) => Uint8Array;
  runScrypt: RunScrypt;
  cost: ScryptCost;
}

type Changes = Record<string, string | null>;

const PREFIX = 'keyStore/';
const JOURNAL = 'keyStoreJournal';
const CHECKSUM_LENGTH = 16;

const checksum = (text: string) => bytesToHex(sha256(utf8ToBytes(text))).slice(0, CHECKSUM_LENGTH);

function toText(value: unknown): string {
  const json = JSON.stringify(value);
  return checksum(json) + json;
}

function fromText<Value>(text: string): Value {
  const json = text.slice(CHECKSUM_LENGTH);
  if (checksum(json) !== text.slice(0, CHECKSUM_LENGTH)) throw new Error('your_wallet_data_damaged');
  return JSON.parse(json);
}

/** A journal that isn't whole was never finished: none of its changes count. */
function readJournal(text: string | null | undefined): Changes {
  try {
    return text ? fromText<Changes>(text) : {};
  } catch {
    return {};
  }
}

/** Accounts of an identity carry the store's id and their chain type, "id.ETHEREUM". */
const storageKey = (id: string) => PREFIX + id.split('.')[0];

function packSources(sources: KeySource[]): Uint8Array {
  const packed = sources.map(packSource);
  const bytes = new Uint8Array(packed.reduce((length, item) => length + 2 + item.length, 0));
  let position = 0;
  for (const item of packed) {
    bytes.set([item.length >> 8, item.length & 255], position);
    bytes.set(item, position + 2);
    position += 2 + item.length;
    item.fill(0);
  }
  return bytes;
}

function unpackSources(bytes: Uint8Array): OpenStore['sources'] {
  const sources: KeySource[] = [];
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length);
  for (let position = 0; position < bytes.length; ) {
    const end = position + 2 + view.getUint16(position);
    sources.push(unpackSource(bytes.subarray(position + 2, end)));
    position = end;
  }
  const [first, ...others] = sources;
  if (!first) throw new Error('keystore_damaged');
  return [first, ...others];
}

const boundData = (info: StoreInfo, kdf: Store['kdf']) => utf8ToBytes(JSON.stringify([info, kdf]));

/**
 * The encrypted stores, one storage entry each. Nothing is cached: what the storage holds is the truth, also
 * for a second tab of the browser.
 */
export function createVault({ storage, randomBytes, runScrypt, cost }: VaultOptions) {
  let queue: Promise<unknown> = Promise.resolve();

  /** Runs one change after the other, so that each starts from the result of the one before. */
  function exclusive<Result>(change: () => Promise<Result>): Promise<Result> {
    const result = queue.then(change);
    queue = result.catch(() => undefined);
    return result;
  }

  async function apply(changes: Changes): Promise<void> {
    for (const [key, text] of Object.entries(changes)) {
      if (text === null) await storage.removeItem(key);
      else await storage.setItem(key, text);
    }
  }

  async function finishJournal(): Promise<void> {
    const pending = await storage.getItem(JOURNAL);
    if (!pending) return;
    await apply(readJournal(pending));
    await storage.removeItem(JOURNAL);
  }

  /** All changes or none: several are written down together before the first of them is made. */
  async function commit(changes: Changes): Promise<void> {
    await finishJournal();
    if (Object.keys(changes).length === 1) return apply(changes);
    await storage.setItem(JOURNAL, toText(changes));
    // From here on they count as made: readers look at the journal first, and the next change completes it.
    await finishJournal().catch(() => undefined);
  }

  async function readTexts(keys: string[]): Promise<(string | null)[]> {
    const [journal, ...entries] = await storage.multiGet([JOURNAL, ...keys]);
    const pending = readJournal(journal?.[1]);
    return entries.map(([key, text]) => (key in pending ? (pending[key] ?? null) : text));
  }

  async function listKeys(): Promise<string[]> {
    const keys = (await storage.getAllKeys()).filter((key) => key.startsWith(PREFIX));
    return [...new Set([...keys, ...Object.keys(readJournal(await storage.getItem(JOURNAL)))])];
  }

  /** Every readable store. A damaged one must not lock the others. */
  async function list(): Promise<Store[]> {
    return (await readTexts(await listKeys())).flatMap((text) => {
      try {
        return text ? [fromText<Store>(text)] : [];
      } catch {
        return [];
      }
    });
  }

  async function find(id: string): Promise<Store> {
    const [text] = id ? await readTexts([storageKey(id)]) : [];
    if (!text) throw new Error('wallet_not_found');
    const store = fromText<Store>(text);
    // Under another's name a store would give out the wrong phrase as a backup.
    if (storageKey(store.info.id) !== storageKey(id)) throw new Error('your_wallet_data_damaged');
    return store;
  }

  async function stretch(password: string, { salt, ...options }: Store['kdf']): Promise<Uint8Array> {
    if (!password) throw new Error('password_blank');
    const bytes = utf8ToBytes(password.normalize('NFKC'));
    try {
      return await runScrypt({ password: bytes, salt: hexToBytes(salt), dkLen: 32, ...options });
    } finally {
      bytes.fill(0);
    }
  }

  function encrypt(info: StoreInfo, kdf: Store['kdf'], key: Uint8Array, sources: KeySource[]) {
    const nonce = randomBytes(24);
    const plain = packSources(sources);
    const secret = xchacha20poly1305(key, nonce, boundData(info, kdf)).encrypt(plain);
    plain.fill(0);
    return { info, kdf, nonce: bytesToHex(nonce), secret: bytesToHex(secret) };
  }

  /** A new store, not saved yet. */
  async function seal(
    info: StoreInfo,
    sources: KeySource[],
    password: string,
    accountNames: Store['accountNames'] = {},
  ): Promise<Store> {
    const kdf = { ...cost, salt: bytesToHex(randomBytes(16)) };
    const key = await stretch(toPlainCharacters(password), kdf);
    const store = { ...encrypt(info, kdf, key, sources), accountNames };
    key.fill(0);
    return store;
  }

  /** The same store under the same password with other open data, not saved yet. */
  const reseal = ({ store, key, sources }: OpenStore, info: StoreInfo): Store => ({
    ...store,
    ...encrypt(info, store.kdf, key, sources),
  });

  const unlock = (store: Store, { password = '', derivedKey }: Credentials): Promise<OpenStore> =>
    derivedKey
      ? openWith(store, { derivedKey })
      : openTyped(password, (typed) => openWith(store, { password: typed }));

  async function openWith(store: Store, { password = '', derivedKey }: Credentials): Promise<OpenStore> {
    const key = derivedKey ? parseKey(derivedKey) : await stretch(password, store.kdf);
    const cipher = xchacha20poly1305(key, hexToBytes(store.nonce), boundData(store.info, store.kdf));
    let plain: Uint8Array;
    try {
      plain = cipher.decrypt(hexToBytes(store.secret));
    } catch {
      key.fill(0);
      throw new Error(derivedKey ? 'keystore_key_error' : 'password_incorrect');
    }
    const sources = unpackSources(plain);
    plain.fill(0);
    return { store, key, sources, password };
  }

  /** Lends the secrets of a store for one piece of work and wipes them after it. */
  async function withOpen<Result>(
    store: Store,
    credentials: Credentials,
    work: (open: OpenStore) => Result | Promise<Result>,
  ): Promise<Result> {
    const open = await unlock(store, credentials);
    try {
      return await work(open);
    } finally {
      open.sources.forEach(wipe);
      open.key.fill(0);
    }
  }

  const save = (...stores: Store[]) =>
    commit(Object.fromEntries(stores.map((store) => [storageKey(store.info.id), toText(store)])));

  const remove = (id: string) => commit({ [storageKey(id)]: null });

  const removeAll = async () => commit(Object.fromEntries((await listKeys()).map((key) => [key, null])));

  return { exclusive, list, find, seal, reseal, withOpen, save, remove, removeAll, finishJournal };
}

function parseKey(derivedKey: string): Uint8Array {
  if (!/^[\da-f]{64}$/.test(derivedKey)) throw new Error('keystore_key_error');
  return hexToBytes(derivedKey);
}

export type Vault = ReturnType<typeof createVault>;
