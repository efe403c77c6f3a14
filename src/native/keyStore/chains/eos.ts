/*
 * Signs EOS transactions and messages with whichever of the given sources holds the wanted key.
 * Both signing functions first turn their input into a 32-byte digest. `withKeyOf` then derives
 * one key per source, compares its public half with the wanted one and lends the private key to
 * `signDigest`. The lent array is zeroed as soon as that call ends, whether it succeeded or not.
 */
import { equalBytes } from '@noble/curves/utils.js';
import { ripemd160 } from '@noble/hashes/legacy.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base58 } from '@scure/base';
import { derivePrivateKey, getPublicKey } from './derivation';
import { fromHex, orFail } from './encoding';
import { signHash } from './secp256k1';
import type { Account, EosMessageInput, EosTxInput, EosTxOutput, KeySource } from './types';

/**
 * The suffix goes into the checksum but not into the text, so a reader must know it to check the
 * last four bytes.
 */
const withChecksum = (bytes: Uint8Array, suffix = ''): string =>
  base58.encode(concatBytes(bytes, ripemd160(concatBytes(bytes, utf8ToBytes(suffix))).slice(0, 4)));

export const eosPublicKey = (publicKey: Uint8Array): string => `EOS${withChecksum(publicKey)}`;

/** Both written forms, "EOS..." and "PUB_K1_...", hold the key in the first 33 bytes. */
const readPublicKey = (text: string): Uint8Array =>
  orFail('invalid_public_key', () => base58.decode(text.replace(/^(EOS|PUB_K1_)/, '')).slice(0, 33));

const isCanonical = (compact: Uint8Array): boolean =>
  [0, 32].every((start) => {
    const [first = 0, second = 0] = compact.slice(start);
    // The first byte must leave its top bit clear, and may be zero only if the second has its top
    // bit set: 00 80 passes, 00 7f and 80 00 do not.
    return first < 0x80 && (first !== 0 || second >= 0x80);
  });

/** The chain takes only signatures whose r and s fill exactly 32 bytes, so the nonce varies until one does. */
function signDigest(digest: Uint8Array, privateKey: Uint8Array): string {
  for (let attempt = 0; ; attempt += 1) {
    // The first attempt passes no entropy. Later ones pass the counter in the first four bytes, so
    // attempt 1 gives 00 00 00 01 followed by zeros.
    const entropy = new Uint8Array(32);
    new DataView(entropy.buffer).setUint32(0, attempt);
    const { compact, recovery } = signHash(digest, privateKey, attempt ? entropy : undefined);
    if (isCanonical(compact)) {
      return `SIG_K1_${withChecksum(concatBytes(Uint8Array.of(31 + recovery), compact), 'K1')}`;
    }
  }
}

/** Runs `use` with the private key behind one of the account's public keys. */
function withKeyOf<Result>(
  sources: KeySource[],
  account: Account,
  publicKey: string,
  use: (privateKey: Uint8Array) => Result,
): Result {
  const wanted = readPublicKey(publicKey);
  for (const source of sources) {
    const privateKey = derivePrivateKey(source, 'SECP256k1', account.path);
    try {
      // `use` must finish synchronously: the `finally` below zeroes the key before the caller sees
      // the result.
      if (equalBytes(getPublicKey('SECP256k1', privateKey), wanted)) return use(privateKey);
    } finally {
      privateKey.fill(0);
    }
  }
  throw new Error('public_key_not_found');
}

/** Several sources: a store of several imported keys. */
export function signEosTransaction(sources: KeySource[], account: Account, input: EosTxInput): EosTxOutput {
  const chainId = fromHex(input.chainId, 'invalid_chain_id');
  if (chainId.length !== 32) throw new Error('invalid_chain_id');
  return input.transactions.map(({ txHex, publicKeys }) => {
    const packed = fromHex(txHex, 'invalid_transaction');
    const contextFreeData = new Uint8Array(32);
    const digest = sha256(concatBytes(chainId, packed, contextFreeData));
    const signs = publicKeys.map((key) =>
      withKeyOf(sources, account, key, (secret) => signDigest(digest, secret)),
    );
    return { signs, hash: bytesToHex(sha256(packed)) };
  });
}

export function signEosMessage(sources: KeySource[], account: Account, input: EosMessageInput): string {
  // Hex input is taken as the digest itself and must therefore be 32 bytes long; text is hashed,
  // which gives that length anyway.
  const digest = input.isHex ? fromHex(input.data, 'invalid_toSignData') : sha256(utf8ToBytes(input.data));
  if (digest.length !== 32) throw new Error('invalid_toSignData');
  return withKeyOf(sources, account, input.publicKey, (privateKey) => signDigest(digest, privateKey));
}
