/*
 * Reads and writes password-protected Ethereum key files. Reading parses the JSON, picks the
 * format by whether a crypto section is there, stretches the password into a key and opens the
 * private key with it. Writing produces version 3 files with scrypt, and both directions share the
 * MAC computation. Callers can tell a wrong password, "password_incorrect", from a file that can't
 * be used, "invalid_keystore".
 */
import { ctr } from '@noble/ciphers/aes.js';
import { xsalsa20poly1305 } from '@noble/ciphers/salsa.js';
import { equalBytes } from '@noble/curves/utils.js';
import { keccak_256 } from '@noble/hashes/sha3.js';
import { bytesToHex, concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base64 } from '@scure/base';
import { uuidV4 } from 'ethers/utils';
import type { Account, KeySource, PrivateKeySource } from '@/native/keyStore/chains/types';
import { deriveAccount } from '../chains';
import { withPrivateKey } from '../chains/derivation';
import { fromHex, orFail } from '../chains/encoding';
import { pbkdf2 } from '../chains/pbkdf2';
import { toSource } from '../chains/privateKeys';
import { isBearable, type RunScrypt, type ScryptCost } from '../vault/scrypt';

/** The encrypted key of a version 3 file. */
interface EncryptedKey {
  cipher: string;
  cipherparams: { iv: string };
  ciphertext: string;
  kdf: string;
  /**
   * The fields n, r and p belong to scrypt, c and prf to PBKDF2; the rest serve both.
   */
  kdfparams: { dklen: number; salt: string; n?: number; r?: number; p?: number; c?: number; prf?: string };
  mac: string;
}

interface Keystore {
  address?: string;
  crypto?: EncryptedKey;
  Crypto?: EncryptedKey;
  /** Files of the app's previous major version. */
  salt?: string;
  ksData?: Record<string, { encPrivKeys?: Record<string, { key: string; nonce: string }> }>;
}

const CIPHER = 'aes-128-ctr';
/**
 * Bytes 0 to 15 are the AES key, bytes 16 to 31 go into the MAC.
 */
const KEY_LENGTH = 32;
/** Eight times what the usual files take. More would hang the device. */
const MOST_ITERATIONS = 2 ** 21;

const fail = () => new Error('invalid_keystore');

function parse(text: string): Keystore {
  // The parser's message would repeat the text.
  const keystore: unknown = orFail('invalid_keystore', () => JSON.parse(text));
  // The check for null is needed because typeof gives "object" for it too.
  if (typeof keystore === 'object' && keystore !== null) return keystore;
  throw fail();
}

function stretch(
  { kdf, kdfparams }: EncryptedKey,
  password: Uint8Array,
  runScrypt: RunScrypt,
): Promise<Uint8Array> {
  // A missing iteration count becomes 0, which the PBKDF2 check below refuses.
  const { n: N = 0, r = 0, p = 0, c: iterations = 0, prf } = kdfparams;
  // The length is fixed at 32 whatever dklen the file states, since cipher and MAC take their
  // halves from just these bytes.
  const job = { password, salt: fromHex(kdfparams.salt), dkLen: KEY_LENGTH };
  // The costs come from the file, so they are checked before any work starts.
  if (kdf === 'scrypt' && isBearable({ N, r, p })) return runScrypt({ ...job, N, r, p });
  const isSound = Number.isInteger(iterations) && iterations > 0 && iterations <= MOST_ITERATIONS;
  if (kdf === 'pbkdf2' && prf === 'hmac-sha256' && isSound) {
    return pbkdf2({ ...job, hash: 'SHA-256', iterations });
  }
  throw fail();
}

const macOf = (key: Uint8Array, ciphertext: Uint8Array) =>
  keccak_256(concatBytes(key.subarray(16, 32), ciphertext));

async function decrypt(
  encrypted: EncryptedKey,
  password: string,
  runScrypt: RunScrypt,
): Promise<PrivateKeySource> {
  const key = await stretch(encrypted, utf8ToBytes(password), runScrypt);
  const ciphertext = fromHex(encrypted.ciphertext);
  // CTR mode decrypts under any key without an error, so only the MAC shows a wrong password. It
  // covers the ciphertext and must be compared before decryption.
  if (!equalBytes(macOf(key, ciphertext), fromHex(encrypted.mac))) throw new Error('password_incorrect');
  const privateKey = ctr(key.subarray(0, 16), fromHex(encrypted.cipherparams.iv)).decrypt(ciphertext);
  key.fill(0);
  return toSource('SECP256k1', privateKey);
}

/** The private key of a version 3 file (scrypt or PBKDF2). */
export async function readEthereumKeystore(
  text: string,
  password: string,
  runScrypt: RunScrypt,
): Promise<PrivateKeySource> {
  // Either spelling of the section is accepted; if both are there, the capitalised one wins.
  const { address, crypto, Crypto = crypto } = parse(text);
  try {
    if (Crypto?.cipher !== CIPHER) throw fail();
    const source = await decrypt(Crypto, password, runScrypt);
    const account = deriveAccount(source, { chainType: 'ETHEREUM' });
    // Not every wallet writes an address.
    const isOther = address && !account.address.toLowerCase().endsWith(address.toLowerCase());
    // Comparing the end lets the file's address stand with or without "0x", and lower case makes
    // checksum capitals irrelevant. A mismatch means that the decrypted key belongs to another
    // account.
    if (isOther) throw fail();
    return source;
  } catch (error) {
    // Every failure but a wrong password becomes "invalid_keystore", including errors from missing
    // fields or bad hex.
    throw (error as Error).message === 'password_incorrect' ? error : fail();
  }
}

export async function writeEthereumKeystore(
  source: KeySource,
  account: Account,
  password: string,
  {
    runScrypt,
    randomBytes,
    cost,
  }: { runScrypt: RunScrypt; randomBytes: (length: number) => Uint8Array; cost: ScryptCost },
): Promise<string> {
  // Salt and IV are drawn anew for each file, so two exports of one key under one password differ.
  const salt = randomBytes(32);
  const iv = randomBytes(16);
  // The file leaves the device, so a guess costs more than in the app.
  const N = cost.N * 4;
  const { r, p } = cost;
  // Scrypt needs a power of two for N, and four times one still is: 2 ** 15 would become 2 ** 17.
  // The raised N is also written to kdfparams, or the file could not be opened again.
  const key = await runScrypt({ password: utf8ToBytes(password), salt, N, r, p, dkLen: KEY_LENGTH });
  const ciphertext = withPrivateKey(source, account, (privateKey) =>
    ctr(key.subarray(0, 16), iv).encrypt(privateKey),
  );
  const crypto: EncryptedKey = {
    cipher: CIPHER,
    cipherparams: { iv: bytesToHex(iv) },
    ciphertext: bytesToHex(ciphertext),
    kdf: 'scrypt',
    kdfparams: { dklen: KEY_LENGTH, salt: bytesToHex(salt), n: N, r, p },
    mac: bytesToHex(macOf(key, ciphertext)),
  };
  // Wiped only now, because the MAC above still needed its second half.
  key.fill(0);
  const id = uuidV4(randomBytes(16));
  // The address is written without "0x" and in lower case, a form that the reader's comparison
  // accepts.
  return JSON.stringify({ version: 3, id, address: account.address.slice(2).toLowerCase(), crypto });
}

/** The app's previous major version kept several keys in NaCl boxes under one key of the password. */
async function readPreviousKeystore(
  keystore: Keystore,
  password: string,
  runScrypt: RunScrypt,
): Promise<PrivateKeySource> {
  // Only the first key of the first ksData entry is read, even if the file holds several.
  const [data] = Object.values(keystore.ksData ?? {});
  const [entry] = Object.values(data?.encPrivKeys ?? {});
  if (!entry || !keystore.salt) throw fail();
  // The salt is used as the bytes of its text, not decoded from hex as in version 3 files.
  const salt = utf8ToBytes(keystore.salt);
  // These costs are constants here, not read from the file; with other values the key would differ
  // and the box would not open.
  const key = await runScrypt({ password: utf8ToBytes(password), salt, N: 2 ** 14, r: 8, p: 1, dkLen: 32 });
  // The box carries an authentication tag, so a wrong password makes decrypt throw. Bad base64 in
  // the nonce or key ends in the same error.
  const privateKey = orFail('password_incorrect', () =>
    xsalsa20poly1305(key, base64.decode(entry.nonce)).decrypt(base64.decode(entry.key)),
  );
  key.fill(0);
  return toSource('SECP256k1', privateKey);
}

/** A version 3 file or one of the app's previous major version. */
export async function readUnknownKeystore(
  text: string,
  password: string,
  runScrypt: RunScrypt,
): Promise<PrivateKeySource> {
  // Parsed here only to choose the format; the version 3 reader takes the text and parses it
  // again.
  const keystore = parse(text);
  return keystore.crypto || keystore.Crypto
    ? readEthereumKeystore(text, password, runScrypt)
    : readPreviousKeystore(keystore, password, runScrypt);
}
