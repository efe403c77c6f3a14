/*
 * Derives Tron addresses and signs Tron transactions and messages with a secp256k1 private key.
 * Hex input is decoded first, then hashed, and the same signer turns the hash into a hex signature
 * on both paths. Input that can't be used fails with a text key that names the kind of request.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { keccak_256 } from '@noble/hashes/sha3.js';
import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base58check, fromHex } from './encoding';
import { personalMessageHash } from './ethereum';
import { signHashToHex, uncompressed } from './secp256k1';
import type { TronMessageInput, TronTxInput, TronTxOutput } from './types';

const ADDRESS_VERSION = 0x41;

/**
 * Without its first byte, a format marker, the uncompressed key has 64 bytes. The last 20 bytes of
 * their hash follow the version byte, so 21 bytes are encoded.
 */
export const tronAddress = (publicKey: Uint8Array): string =>
  base58check.encode(
    Uint8Array.of(ADDRESS_VERSION, ...keccak_256(uncompressed(publicKey).slice(1)).slice(-20)),
  );

export function signTronTransaction(privateKey: Uint8Array, input: TronTxInput): TronTxOutput {
  const rawData = fromHex(input.rawData, 'invalid_transaction');
  // No bytes would still have a valid SHA-256 hash, and so a signature.
  if (rawData.length === 0) throw new Error('invalid_transaction');
  return { signatures: [signHashToHex(sha256(rawData), privateKey)] };
}

export function signTronMessage(
  privateKey: Uint8Array,
  { value, isHex, isTronHeader }: TronMessageInput,
): string {
  const chain = isTronHeader ? 'TRON' : 'Ethereum';
  // Pages verify a hex message under the header of a 32-byte one, whatever its length.
  const hash = isHex
    ? keccak_256(
        concatBytes(utf8ToBytes(`\x19${chain} Signed Message:\n32`), fromHex(value, 'invalid_toSignData')),
      )
    : personalMessageHash(utf8ToBytes(value), chain);
  // Only message signatures get "0x" here; those of transactions go out without it.
  return `0x${signHashToHex(hash, privateKey)}`;
}
