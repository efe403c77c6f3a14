import { bls12_381 } from '@noble/curves/bls12-381.js';
import { bytesToNumberBE, numberToBytesBE } from '@noble/curves/utils.js';
import { expand, extract } from '@noble/hashes/hkdf.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';

// The library works for over a second when a phone loads it. Only here, so that the other chains go without it.
const { fields, G1, longSignatures } = bls12_381;
const ORDER = fields.Fr.ORDER;
G1.Point.BASE.precompute(4);

/** EIP-2333 `hkdf_mod_r`. */
function keyFrom(material: Uint8Array): Uint8Array {
  let salt = sha256(utf8ToBytes('BLS-SIG-KEYGEN-SALT-'));
  for (;;) {
    const key = extract(sha256, concatBytes(material, Uint8Array.of(0)), salt);
    const scalar = bytesToNumberBE(expand(sha256, key, Uint8Array.of(0, 48), 48)) % ORDER;
    if (scalar !== 0n) return numberToBytesBE(scalar, 32);
    salt = sha256(salt);
  }
}

/** EIP-2333: the child's key material is a Lamport public key of its parent, which is wiped. */
function childOf(parent: Uint8Array, index: number): Uint8Array {
  const salt = numberToBytesBE(BigInt(index), 4);
  const lamport = (material: Uint8Array) =>
    expand(sha256, extract(sha256, material, salt), undefined, 32 * 255);
  const inverted = parent.map((byte) => ~byte);
  const chunks = concatBytes(lamport(parent), lamport(inverted));
  const hashes = Array.from({ length: 2 * 255 }, (_, chunk) =>
    sha256(chunks.subarray(chunk * 32, chunk * 32 + 32)),
  );
  for (const secret of [parent, inverted, chunks]) secret.fill(0);
  return keyFrom(sha256(concatBytes(...hashes)));
}

export const deriveBls = (seed: Uint8Array, indexes: number[]): Uint8Array =>
  indexes.reduce(childOf, keyFrom(seed));

export const getBlsPublicKey = (privateKey: Uint8Array): Uint8Array =>
  longSignatures.getPublicKey(privateKey).toBytes();

export const signBls = (message: Uint8Array, privateKey: Uint8Array): Uint8Array =>
  longSignatures.sign(longSignatures.hash(message), privateKey).toBytes();
