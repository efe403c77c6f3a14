import { sha256 } from '@noble/hashes/sha2.js';
import { createBase58check } from '@scure/base';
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
export const isValidPrivatekey = (text: unknown): boolean =>
  typeof text === 'string' && text.length === 51 && text.startsWith('5') && isValidWIF(text, 128);
