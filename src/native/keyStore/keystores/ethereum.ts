import { xsalsa20poly1305 } from '@noble/ciphers/salsa';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils';
import { base64 } from '@scure/base';
import { decryptKeystoreJson, encryptKeystoreJson, scrypt } from 'ethers';
import type { RunScrypt, ScryptCost } from '../vault/scrypt';

interface Keystore {
  crypto?: unknown;
  Crypto?: unknown;
  salt?: string;
  ksData?: Record<string, { encPrivKeys?: Record<string, { key: string; nonce: string }> }>;
}

const fail = () => new Error('invalid_keystore');

function parse(text: string): Keystore {
  try {
    const keystore: unknown = JSON.parse(text);
    if (typeof keystore === 'object' && keystore !== null) return keystore;
  } catch {
    // Falls through: the parser's message would repeat the text.
  }
  throw fail();
}

function registerScrypt(runScrypt: RunScrypt): void {
  scrypt.register((password, salt, N, r, p, dkLen) => runScrypt({ password, salt, N, r, p, dkLen }));
}

/** The private key of a version 3 file (scrypt or PBKDF2), as hex digits. */
export async function readEthereumKeystore(
  text: string,
  password: string,
  runScrypt: RunScrypt,
): Promise<string> {
  parse(text);
  registerScrypt(runScrypt);
  try {
    return (await decryptKeystoreJson(text, utf8ToBytes(password))).privateKey.slice(2);
  } catch (error) {
    const isPassword = error instanceof Error && error.message.startsWith('incorrect password');
    throw isPassword ? new Error('password_incorrect') : fail();
  }
}

export function writeEthereumKeystore(
  { address, privateKey }: { address: string; privateKey: string },
  password: string,
  { runScrypt, cost }: { runScrypt: RunScrypt; cost: ScryptCost },
): Promise<string> {
  registerScrypt(runScrypt);
  const account = { address, privateKey: `0x${privateKey.replace(/^0x/, '')}` };
  return encryptKeystoreJson(account, utf8ToBytes(password), { scrypt: cost });
}

/** The app's previous major version kept several keys in NaCl boxes under one key of the password. */
async function readPreviousKeystore(
  keystore: Keystore,
  password: string,
  runScrypt: RunScrypt,
): Promise<string> {
  const [data] = Object.values(keystore.ksData ?? {});
  const [entry] = Object.values(data?.encPrivKeys ?? {});
  if (!entry || !keystore.salt) throw fail();
  const salt = utf8ToBytes(keystore.salt);
  const key = await runScrypt({ password: utf8ToBytes(password), salt, N: 2 ** 14, r: 8, p: 1, dkLen: 32 });
  try {
    return bytesToHex(xsalsa20poly1305(key, base64.decode(entry.nonce)).decrypt(base64.decode(entry.key)));
  } catch {
    throw new Error('password_incorrect');
  }
}

/** A version 3 file or one of the app's previous major version. */
export async function readUnknownKeystore(
  text: string,
  password: string,
  runScrypt: RunScrypt,
): Promise<string> {
  const keystore = parse(text);
  return keystore.crypto || keystore.Crypto
    ? readEthereumKeystore(text, password, runScrypt)
    : readPreviousKeystore(keystore, password, runScrypt);
}
