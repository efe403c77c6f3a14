import { ripemd160 } from '@noble/hashes/legacy.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base58, createBase58check } from '@scure/base';
import { Address, type NETWORK } from '@scure/btc-signer';
import type { NetworkKind } from '@/base/caip2';

/** Address prefixes and key versions of one network of the Bitcoin family. */
export type BitcoinParameters = typeof NETWORK;

export const LITECOIN_PARAMETERS: BitcoinParameters = {
  bech32: 'ltc',
  pubKeyHash: 0x30,
  scriptHash: 0x32,
  wif: 0xb0,
};

/** Written out, so that the start doesn't run the library that has them. */
const networks: Record<NetworkKind, BitcoinParameters> = {
  mainnet: { bech32: 'bc', pubKeyHash: 0x00, scriptHash: 0x05, wif: 0x80 },
  testnet: { bech32: 'tb', pubKeyHash: 0x6f, scriptHash: 0xc4, wif: 0xef },
};

export const getBitcoinNetwork = (kind: NetworkKind = 'mainnet'): BitcoinParameters => networks[kind];

const anyLength = createBase58check(sha256);

/** No address or key is longer. Reading takes the square of the length: a long text would stop the app. */
const MAX_LENGTH = 200;

export const base58check: typeof anyLength = {
  encode: anyLength.encode,
  decode(text) {
    if (text.length > MAX_LENGTH) throw new Error('Too long for an address or a key');
    return anyLength.decode(text);
  },
};

/** The address has an output script under these parameters. */
export function hasOutputScript(address: string, parameters: BitcoinParameters): boolean {
  try {
    Address(parameters).decode(address);
    return true;
  } catch {
    return false;
  }
}

/** The text is a private key in wallet import format with this version byte. */
export function isValidWIF(text: string, version: number | undefined): boolean {
  try {
    const [keyVersion, ...key] = base58check.decode(text.trim());
    const isCompressed = key.length === 33 && key[32] === 1;
    return keyVersion === version && (key.length === 32 || isCompressed);
  } catch {
    return false;
  }
}

/** EOS keys in their older form are uncompressed Bitcoin keys. */
const EOS_VERSION = 128;

/** An EOS key in its older form, with which the app works; today's tools write "PVT_K1_…". Fails for a damaged one. */
export function toOlderEosKey(text: string): string {
  const [, written] = /^PVT_K1_(.{1,100})$/.exec(text) ?? [];
  if (!written) return text;
  const bytes = base58.decode(written);
  const [key, checksum] = [bytes.slice(0, 32), bytes.slice(32)];
  const expected = ripemd160(concatBytes(key, utf8ToBytes('K1'))).slice(0, 4);
  if (bytesToHex(checksum) !== bytesToHex(expected)) throw new Error('invalid_private_key');
  return base58check.encode(concatBytes(Uint8Array.of(EOS_VERSION), key));
}

export function isValidPrivatekey(text: unknown): boolean {
  if (typeof text !== 'string') return false;
  try {
    const key = toOlderEosKey(text);
    return key.length === 51 && key.startsWith('5') && isValidWIF(key, EOS_VERSION);
  } catch {
    return false;
  }
}
