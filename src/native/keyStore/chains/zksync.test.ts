/*
 * Checks the key derivation, public key hash and signatures against the zksync-crypto library,
 * which serves as the reference. Keys and hashes must match it exactly, while signatures have to
 * pass its verifier. A second table holds inputs that must be refused, each with its error.
 */
import { createRequire } from 'node:module';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { expect, test } from 'vitest';
import { zksyncPrivateKeyFromSeed, zksyncPrivateKeyToPubkeyHash, zksyncSignMusig } from '.';

const reference: typeof import('zksync-crypto') = createRequire(import.meta.url)('zksync-crypto');

test.each([1, 7, 200])("keys and signatures are those of zkSync's own library, seed of %d", (fill) => {
  const seed = new Uint8Array(65).fill(fill);
  const privateKey = zksyncPrivateKeyFromSeed(bytesToHex(seed));
  expect(privateKey).toBe(bytesToHex(reference.privateKeyFromSeed(seed)));
  const keyBytes = hexToBytes(privateKey);
  expect(zksyncPrivateKeyToPubkeyHash(privateKey)).toBe(
    bytesToHex(reference.private_key_to_pubkey_hash(keyBytes)),
  );

  // 92 bytes is the most that can be signed; the refusal table below tries 93.
  for (const length of [1, 61, 92]) {
    // Values wrap at 256 in the byte array: with a fill of 200, index 2 gives 400, stored as 144.
    const message = new Uint8Array(length).map((_, index) => index * fill);
    const signature = zksyncSignMusig(privateKey, bytesToHex(message));
    // The first 64 hex digits are the 32-byte packed public key.
    expect(signature.slice(0, 64)).toBe(bytesToHex(reference.private_key_to_pubkey(keyBytes)));
    expect(reference.verify_musig(message, hexToBytes(signature))).toBe(true);
    // With the lowest bit of each byte flipped, the same signature must fail.
    expect(
      reference.verify_musig(
        message.map((byte) => byte ^ 1),
        hexToBytes(signature),
      ),
    ).toBe(false);
  }
});

test.each([
  ['a short seed', () => zksyncPrivateKeyFromSeed('00'.repeat(31)), 'invalid_seed'],
  ['a key beyond the order', () => zksyncPrivateKeyToPubkeyHash('ff'.repeat(32)), 'invalid_private_key'],
  [
    'a message too long to hash',
    () => zksyncSignMusig('01'.repeat(32), '00'.repeat(93)),
    'invalid_toSignData',
  ],
])('%s is refused', (_input, run, message) => {
  // Given an Error object, toThrow compares the whole message; a string would also match a part.
  expect(run).toThrow(new Error(message));
});
