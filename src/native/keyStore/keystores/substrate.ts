import { xsalsa20poly1305 } from '@noble/ciphers/salsa.js';
import { concatBytes, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base64 } from '@scure/base';
import type { Account, KeySource, PrivateKeySource } from '@/native/keyStore/chains/types';
import { deriveAccount } from '../chains';
import { isBearable, type RunScrypt, type ScryptCost } from '../vault/scrypt';

/** The keystore files of the Substrate wallets: a PKCS #8 key pair in a NaCl secret box. */
interface SubstrateKeystore {
  address: string;
  encoded: string;
  encoding: { content: string[]; type: string | string[]; version: string };
  meta?: Record<string, unknown>;
}

const PAIR_HEADER = Uint8Array.of(48, 83, 2, 1, 1, 48, 5, 6, 3, 43, 101, 112, 4, 34, 4, 32);
const PAIR_DIVIDER = Uint8Array.of(161, 35, 3, 33, 0);
const SECRET_LENGTH = 64;
const SALT_LENGTH = 32;
const NONCE_LENGTH = 24;
const COST: ScryptCost = { N: 2 ** 15, r: 8, p: 1 };

const fail = () => new Error('invalid_keystore');

function parse(text: string): SubstrateKeystore {
  try {
    const keystore: SubstrateKeystore = JSON.parse(text);
    if (typeof keystore.encoded === 'string' && Array.isArray(keystore.encoding?.content)) return keystore;
  } catch {
    // Falls through: the parser's message would repeat the text.
  }
  throw fail();
}

function readPair(plain: Uint8Array): PrivateKeySource {
  const divider = PAIR_HEADER.length + SECRET_LENGTH;
  const hasBytes = (expected: Uint8Array, start: number) =>
    expected.every((byte, index) => plain[start + index] === byte);
  if (!hasBytes(PAIR_HEADER, 0) || !hasBytes(PAIR_DIVIDER, divider)) throw fail();
  const privateKey = plain.slice(PAIR_HEADER.length, divider);
  return { kind: 'PRIVATE_KEY', curve: 'SR25519', privateKey, compressed: true };
}

export async function readSubstrateKeystore(
  text: string,
  password: string,
  runScrypt: RunScrypt,
): Promise<PrivateKeySource> {
  const { encoded, encoding } = parse(text);
  if (!encoding.content.includes('sr25519')) throw new Error('only support sr25519');
  const types = [encoding.type].flat();
  let box: Uint8Array;
  try {
    box = encoded.startsWith('0x') ? hexToBytes(encoded.slice(2)) : base64.decode(encoded);
  } catch {
    throw fail();
  }
  if (!types.includes('xsalsa20-poly1305')) throw fail();

  // The older files take the password itself as the key.
  const key = new Uint8Array(32);
  const passwordBytes = utf8ToBytes(password);
  if (types.includes('scrypt')) {
    const numbers = new DataView(box.buffer, box.byteOffset, box.length);
    if (box.length < SALT_LENGTH + 12 + NONCE_LENGTH) throw fail();
    const [N = 0, p = 0, r = 0] = [0, 4, 8].map((offset) => numbers.getUint32(SALT_LENGTH + offset, true));
    if (!isBearable({ N, r, p })) throw fail();
    const salt = box.slice(0, SALT_LENGTH);
    key.set(await runScrypt({ password: passwordBytes, salt, N, r, p, dkLen: key.length }));
    box = box.slice(SALT_LENGTH + 12);
  } else {
    key.set(passwordBytes.slice(0, key.length));
  }

  let plain: Uint8Array;
  try {
    plain = xsalsa20poly1305(key, box.slice(0, NONCE_LENGTH)).decrypt(box.slice(NONCE_LENGTH));
  } catch {
    throw new Error('password_incorrect');
  }
  key.fill(0);
  const source = readPair(plain);
  const publicKey = plain.slice(-32);
  plain.fill(0);
  const derived = deriveAccount(source, { chainType: 'POLKADOT' }).publicKey;
  if (hexToBytes(derived).some((byte, index) => byte !== publicKey[index])) throw fail();
  return source;
}

export async function writeSubstrateKeystore(
  source: KeySource,
  account: Account,
  password: string,
  { runScrypt, randomBytes }: { runScrypt: RunScrypt; randomBytes: (length: number) => Uint8Array },
): Promise<string> {
  if (source.kind !== 'PRIVATE_KEY' || source.curve !== 'SR25519') throw new Error('only support sr25519');
  const salt = randomBytes(SALT_LENGTH);
  const nonce = randomBytes(NONCE_LENGTH);
  const key = await runScrypt({ password: utf8ToBytes(password), salt, dkLen: 32, ...COST });
  const pair = concatBytes(PAIR_HEADER, source.privateKey, PAIR_DIVIDER, hexToBytes(account.publicKey));
  const cost = new Uint8Array(new Uint32Array([COST.N, COST.p, COST.r]).buffer);
  const box = concatBytes(salt, cost, nonce, xsalsa20poly1305(key, nonce).encrypt(pair));
  for (const secret of [pair, key]) secret.fill(0);
  const keystore: SubstrateKeystore = {
    address: account.address,
    encoded: base64.encode(box),
    encoding: { content: ['pkcs8', 'sr25519'], type: ['scrypt', 'xsalsa20-poly1305'], version: '3' },
    meta: {},
  };
  return JSON.stringify(keystore);
}
