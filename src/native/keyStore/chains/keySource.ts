import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { entropyToMnemonic, mnemonicToEntropy } from '@scure/bip39';
import { wordlist } from '@scure/bip39/wordlists/english.js';
import { getPublicKey, masterPublicKey } from './derivation';
import { orFail } from './encoding';
import { pbkdf2 } from './pbkdf2';
import type { Curve, KeySource, MnemonicSource } from './types';

const words = new Set(wordlist);
const curves: Curve[] = ['SECP256k1', 'ED25519', 'SR25519', 'BLS'];

const MNEMONIC_TAG = 0xff;
const SEED_LENGTH = 64;
/** How BIP-39 makes the seed of a phrase, and the Substrate chains that of its entropy. */
const stretch = (password: Uint8Array): Promise<Uint8Array> =>
  pbkdf2({
    hash: 'SHA-512',
    password,
    salt: utf8ToBytes('mnemonic'),
    iterations: 2048,
    dkLen: SEED_LENGTH,
  });
const SUBSTRATE_SEED_LENGTH = 32;

/** A new phrase of 12 words for 16 random bytes. */
export const generateMnemonic = (entropy: Uint8Array): string => entropyToMnemonic(entropy, wordlist);

/** Rejects with "invalid word in phrase", or "invalid_mnemonic" for a wrong length or checksum. */
export async function openMnemonic(text: string): Promise<MnemonicSource> {
  const mnemonic = text.normalize('NFKD').trim().toLowerCase().split(/\s+/).join(' ');
  if (!mnemonic.split(' ').every((word) => words.has(word))) throw new Error('invalid word in phrase');
  const entropy = orFail('invalid_mnemonic', () => mnemonicToEntropy(mnemonic, wordlist));
  const phrase = utf8ToBytes(mnemonic);
  const [seed, stretched] = await Promise.all([stretch(phrase), stretch(entropy)]);
  const substrateSeed = stretched.slice(0, SUBSTRATE_SEED_LENGTH);
  for (const secret of [phrase, entropy, stretched]) secret.fill(0);
  return { kind: 'MNEMONIC', mnemonic, seed, substrateSeed };
}

/** The bytes that the encrypted part of a store keeps. */
export function packSource(source: KeySource): Uint8Array {
  if (source.kind === 'MNEMONIC') {
    const entropy = mnemonicToEntropy(source.mnemonic, wordlist);
    const packed = concatBytes(Uint8Array.of(MNEMONIC_TAG), source.seed, source.substrateSeed, entropy);
    entropy.fill(0);
    return packed;
  }
  const tag = Uint8Array.of(curves.indexOf(source.curve), Number(source.compressed));
  return concatBytes(tag, source.privateKey);
}

/** A source of its own: the bytes can be wiped. */
export function unpackSource(bytes: Uint8Array): KeySource {
  if (bytes[0] === MNEMONIC_TAG) {
    const seedEnd = 1 + SEED_LENGTH;
    const substrateEnd = seedEnd + SUBSTRATE_SEED_LENGTH;
    return {
      kind: 'MNEMONIC',
      mnemonic: entropyToMnemonic(bytes.subarray(substrateEnd), wordlist),
      seed: bytes.slice(1, seedEnd),
      substrateSeed: bytes.slice(seedEnd, substrateEnd),
    };
  }
  const curve = curves[bytes[0] ?? -1];
  if (!curve) throw new Error('keystore_damaged');
  return { kind: 'PRIVATE_KEY', curve, compressed: bytes[1] === 1, privateKey: bytes.slice(2) };
}

/** Tells equal keys apart from others without giving anything secret away. */
export function sourceFingerprint(source: KeySource): string {
  const [kind, publicKey] =
    source.kind === 'MNEMONIC'
      ? ['MNEMONIC', masterPublicKey(source)]
      : [source.curve, getPublicKey(source.curve, source.privateKey)];
  // The two forms of one key have different addresses.
  const form = source.kind === 'MNEMONIC' || source.compressed ? '' : ' uncompressed';
  return bytesToHex(sha256(concatBytes(utf8ToBytes(`fingerprint ${kind}${form}`), publicKey)));
}

/** Zeroes the byte arrays of a secret that is no longer needed. */
export function wipe(source: KeySource): void {
  if (source.kind === 'MNEMONIC') {
    source.seed.fill(0);
    source.substrateSeed.fill(0);
  } else {
    source.privateKey.fill(0);
  }
}
