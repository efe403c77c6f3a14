import { ed25519 } from '@noble/curves/ed25519.js';
import { blake2b } from '@noble/hashes/blake2.js';
import { bytesToHex, concatBytes } from '@noble/hashes/utils.js';
import { base58check, fromHex } from './encoding';
import type { TezosTxInput, TezosTxOutput } from './types';

const TZ1 = [6, 161, 159];
const EDPK = [13, 15, 37, 217];
const EDSIG = [9, 245, 205, 134, 18];
/** Marks the bytes as an operation, so that the signature can't pass for one of a block. */
const OPERATION_WATERMARK = 3;

export const tezosAddress = (publicKey: Uint8Array): string =>
  base58check.encode(Uint8Array.of(...TZ1, ...blake2b(publicKey, { dkLen: 20 })));

export const tezosPublicKey = (publicKey: Uint8Array): string =>
  base58check.encode(Uint8Array.of(...EDPK, ...publicKey));

export function signTezosTransaction(privateKey: Uint8Array, input: TezosTxInput): TezosTxOutput {
  const operation = fromHex(input.rawData, 'invalid_transaction');
  if (operation.length === 0) throw new Error('invalid_transaction');
  const hash = blake2b(concatBytes(Uint8Array.of(OPERATION_WATERMARK), operation), { dkLen: 32 });
  const signature = ed25519.sign(hash, privateKey);
  return {
    signature: bytesToHex(signature),
    edsig: base58check.encode(Uint8Array.of(...EDSIG, ...signature)),
    sbytes: bytesToHex(concatBytes(operation, signature)),
  };
}
