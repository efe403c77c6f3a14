import { secp256k1 } from '@noble/curves/secp256k1.js';
import { bytesToHex } from '@noble/hashes/utils.js';

export interface RecoverableSignature {
  /** r and s, 64 bytes. */
  compact: Uint8Array;
  recovery: number;
}

export function signHash(
  hash: Uint8Array,
  privateKey: Uint8Array,
  extraEntropy?: Uint8Array,
): RecoverableSignature {
  const [recovery = 0, ...compact] = secp256k1.sign(hash, privateKey, {
    extraEntropy,
    prehash: false,
    format: 'recovered',
  });
  return { compact: Uint8Array.from(compact), recovery };
}

/** r, s and v (27 or 28) as hex. */
export function signHashToHex(hash: Uint8Array, privateKey: Uint8Array): string {
  const { compact, recovery } = signHash(hash, privateKey);
  return bytesToHex(compact) + (27 + recovery).toString(16);
}

export const uncompressed = (publicKey: Uint8Array): Uint8Array =>
  secp256k1.Point.fromBytes(publicKey).toBytes(false);
