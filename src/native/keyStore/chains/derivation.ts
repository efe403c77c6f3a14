import { ed25519 } from '@noble/curves/ed25519.js';
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { numberToBytesBE } from '@noble/curves/utils.js';
import { hmac } from '@noble/hashes/hmac.js';
import { sha512 } from '@noble/hashes/sha2.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';
import { HDKey, type Versions } from '@scure/bip32';
import { secretFromSeed, getPublicKey as sr25519PublicKey } from '@scure/sr25519';
import { deriveBls, getBlsPublicKey } from './bls';
import { orFail } from './encoding';
import type { Curve, KeySource, MnemonicSource } from './types';

const HARDENED = 0x80000000;

const invalidPath = () => new Error('invalid_path');

function parsePath(path: string): number[] {
  if (!/^m(\/\d{1,10}'?)+$/.test(path)) throw invalidPath();
  return path
    .split('/')
    .slice(1)
    .map((segment) => {
      const index = Number.parseInt(segment, 10);
      if (index >= HARDENED) throw invalidPath();
      return segment.endsWith("'") ? index + HARDENED : index;
    });
}

/** BIP-32. The caller wipes the node. */
export function deriveNode(source: MnemonicSource, path: string, versions?: Versions): HDKey {
  return parsePath(path).reduce(
    (parent, index) => {
      const child = parent.deriveChild(index);
      parent.wipePrivateData();
      return child;
    },
    HDKey.fromMasterSeed(source.seed, versions),
  );
}

export function masterPublicKey(source: MnemonicSource): Uint8Array {
  const master = HDKey.fromMasterSeed(source.seed);
  const { publicKey } = master;
  master.wipePrivateData();
  if (!publicKey) throw new Error('keystore_damaged');
  return publicKey;
}

export function nodePrivateKey(node: HDKey): Uint8Array {
  // Already a copy.
  const { privateKey } = node;
  node.wipePrivateData();
  if (!privateKey) throw invalidPath();
  return privateKey;
}

/** SLIP-10 for ed25519, which knows hardened levels only. */
function deriveEd25519(seed: Uint8Array, path: string): Uint8Array {
  let state = hmac(sha512, utf8ToBytes('ed25519 seed'), seed);
  for (const index of parsePath(path)) {
    if (index < HARDENED) throw invalidPath();
    const next = hmac
      .create(sha512, state.subarray(32))
      .update(Uint8Array.of(0))
      .update(state.subarray(0, 32))
      .update(numberToBytesBE(index, 4))
      .digest();
    state.fill(0);
    state = next;
  }
  const privateKey = state.slice(0, 32);
  state.fill(0);
  return privateKey;
}

/** The private key of a full path; a private-key store has but one. The caller wipes it. */
export function derivePrivateKey(source: KeySource, curve: Curve, path: string): Uint8Array {
  if (source.kind === 'PRIVATE_KEY') {
    if (source.curve !== curve) throw new Error('invalid_private_key');
    return source.privateKey.slice();
  }
  switch (curve) {
    case 'SECP256k1':
      return nodePrivateKey(deriveNode(source, path));
    case 'ED25519':
      return deriveEd25519(source.seed, path);
    case 'BLS': {
      const indexes = parsePath(path);
      if (indexes.some((index) => index >= HARDENED)) throw invalidPath();
      return deriveBls(source.seed, indexes);
    }
    case 'SR25519':
      if (path) throw invalidPath();
      return secretFromSeed(source.substrateSeed);
  }
}

/** Runs `use` with the private key of a full path and wipes the key. */
export function withPrivateKey<Result>(
  source: KeySource,
  { curve, path }: { curve: Curve; path: string },
  use: (privateKey: Uint8Array) => Result,
): Result {
  const privateKey = derivePrivateKey(source, curve, path);
  try {
    return use(privateKey);
  } finally {
    privateKey.fill(0);
  }
}

export function getPublicKey(curve: Curve, privateKey: Uint8Array): Uint8Array {
  return orFail('invalid_private_key', () => {
    switch (curve) {
      case 'SECP256k1':
        return secp256k1.getPublicKey(privateKey);
      case 'ED25519':
        return ed25519.getPublicKey(privateKey);
      case 'SR25519':
        return sr25519PublicKey(privateKey);
      case 'BLS':
        return getBlsPublicKey(privateKey);
    }
  });
}
