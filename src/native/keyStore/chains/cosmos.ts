import { sha256 } from '@noble/hashes/sha2.js';
import { base64, bech32 } from '@scure/base';
import { fromHex, hash160 } from './encoding';
import { signHash } from './secp256k1';
import type { CosmosTxInput, CosmosTxOutput } from './types';

export const cosmosAddress = (publicKey: Uint8Array): string =>
  bech32.encode('cosmos', bech32.toWords(hash160(publicKey)));

export function signCosmosTransaction(privateKey: Uint8Array, input: CosmosTxInput): CosmosTxOutput {
  const document = fromHex(input.data, 'invalid_transaction');
  if (document.length === 0) throw new Error('invalid_transaction');
  return { sign: base64.encode(signHash(sha256(document), privateKey).compact) };
}
