import { equalBytes } from '@noble/curves/utils.js';
import { ripemd160 } from '@noble/hashes/legacy.js';
import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base58, base64 } from '@scure/base';
import { getPublicKey } from './derivation';
import { base58check, fromHex, isHex, orFail } from './encoding';
import type { Curve, PrivateKeySource } from './types';

const EDSK_SEED = Uint8Array.of(13, 15, 58, 7);
const EDSK_PAIR = Uint8Array.of(43, 246, 78, 7);

const fail = () => new Error('invalid_private_key');

export function toSource(curve: Curve, privateKey: Uint8Array, compressed = true): PrivateKeySource {
  if (privateKey.length !== 32) throw fail();
  getPublicKey(curve, privateKey);
  return { kind: 'PRIVATE_KEY', curve, privateKey, compressed };
}

function readTezos(text: string): PrivateKeySource {
  const bytes = base58check.decode(text);
  const prefix = bytes.slice(0, 4);
  if (
    !(equalBytes(prefix, EDSK_SEED) && bytes.length === 36) &&
    !(equalBytes(prefix, EDSK_PAIR) && bytes.length === 68)
  ) {
    throw fail();
  }
  return toSource('ED25519', bytes.slice(4, 36));
}

/** The exported key object of the Filecoin nodes; its BLS keys are little-endian. */
function readFilecoin(hex: string): PrivateKeySource {
  const exported: { Type?: unknown; PrivateKey?: unknown } = JSON.parse(String.fromCharCode(...fromHex(hex)));
  if (typeof exported.PrivateKey !== 'string') throw fail();
  const privateKey = base64.decode(exported.PrivateKey);
  if (exported.Type === 'secp256k1') return toSource('SECP256k1', privateKey);
  if (exported.Type === 'bls') return toSource('BLS', privateKey.reverse());
  throw fail();
}

function readEos(text: string): PrivateKeySource {
  const bytes = base58.decode(text);
  const privateKey = bytes.slice(0, 32);
  const checksum = ripemd160(concatBytes(privateKey, utf8ToBytes('K1'))).slice(0, 4);
  if (!equalBytes(bytes.slice(32), checksum)) throw fail();
  return toSource('SECP256k1', privateKey);
}

function readWif(text: string): PrivateKeySource {
  const bytes = base58check.decode(text);
  const isCompressed = bytes.length === 34 && bytes[33] === 1;
  const isKnown = [0x80, 0xef, 0xb0].includes(bytes[0] ?? -1);
  if (!isKnown || (bytes.length !== 33 && !isCompressed)) throw fail();
  return toSource('SECP256k1', bytes.slice(1, 33), isCompressed);
}

/**
 * Any form in which the chains write a private key: 64 hex digits, wallet import format, "PVT_K1_...", "edsk...",
 * the hex of an exported Filecoin key. The encoding "TEZOS" admits Tezos keys alone.
 */
export function readPrivateKey(input: string, encoding?: string): PrivateKeySource {
  const text = input.trim();
  return orFail('invalid_private_key', () => {
    if (encoding === 'TEZOS' || text.startsWith('edsk')) return readTezos(text);
    if (text.startsWith('PVT_K1_')) return readEos(text.slice(7));
    if (!isHex(text)) return readWif(text);
    return text.replace(/^0x/i, '').length === 64 ? toSource('SECP256k1', fromHex(text)) : readFilecoin(text);
  });
}

export const writeWif = (version: number, privateKey: Uint8Array, compressed: boolean): string =>
  base58check.encode(concatBytes(Uint8Array.of(version), privateKey, Uint8Array.from(compressed ? [1] : [])));

export const writeTezosKey = (privateKey: Uint8Array): string =>
  base58check.encode(concatBytes(EDSK_SEED, privateKey));

export function writeFilecoinKey(curve: Curve, privateKey: Uint8Array): string {
  const [type, bytes] = curve === 'BLS' ? ['bls', privateKey.slice().reverse()] : ['secp256k1', privateKey];
  const exported = JSON.stringify({ Type: type, PrivateKey: base64.encode(bytes) });
  return Array.from(exported, (letter) => letter.charCodeAt(0).toString(16).padStart(2, '0')).join('');
}
