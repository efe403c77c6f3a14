import { ed25519 } from '@noble/curves/ed25519.js';
import { blake2b } from '@noble/hashes/blake2.js';
import { bytesToHex, concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base58 } from '@scure/base';
import { sign } from '@scure/sr25519';
import { fromHex } from './encoding';
import type { ChainKey, SubstrateTxInput, SubstrateTxOutput } from './types';

const PREFIXES = { POLKADOT: 0, KUSAMA: 2 };
const SIGNATURE_TYPES = { ED25519: 0, SR25519: 1 };
const LONGEST_UNHASHED = 256;

export function substrateAddress(publicKey: Uint8Array, chainType: keyof typeof PREFIXES): string {
  const body = Uint8Array.of(PREFIXES[chainType], ...publicKey);
  const checksum = blake2b(concatBytes(utf8ToBytes('SS58PRE'), body)).slice(0, 2);
  return base58.encode(concatBytes(body, checksum));
}

/** The signature carries its type in front, as an extrinsic holds it. */
export function signSubstrateTransaction(
  { curve, privateKey }: ChainKey,
  { rawData }: SubstrateTxInput,
): SubstrateTxOutput {
  const payload = fromHex(rawData, 'invalid_transaction');
  if (payload.length === 0) throw new Error('invalid_transaction');
  const message = payload.length > LONGEST_UNHASHED ? blake2b(payload, { dkLen: 32 }) : payload;
  const isEdwards = curve === 'ED25519';
  const signature = isEdwards ? ed25519.sign(message, privateKey) : sign(privateKey, message);
  const type = SIGNATURE_TYPES[isEdwards ? 'ED25519' : 'SR25519'];
  return { signature: `0x${bytesToHex(Uint8Array.of(type, ...signature))}` };
}
