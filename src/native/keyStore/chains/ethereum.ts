/*
 * Builds and signs Ethereum transactions, signs messages and recovers their signers. A transaction
 * goes from loose input through strict number parsing into an ethers `Transaction`, which supplies
 * the hash to sign and the final serialization, while the signature itself comes from `signHash`.
 * Messages of both kinds pass through `messageHash`, which signing and recovery share, so the two
 * cannot disagree about what was signed.
 */
import { keccak_256 } from '@noble/hashes/sha3.js';
import { bytesToHex, concatBytes, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { getAddress } from 'ethers/address';
import { type AccessListish, recoverAddress, Transaction, type TransactionLike } from 'ethers/transaction';
import { fromHex, isHex, orFail, toBigint } from './encoding';
import { signHash, signHashToHex, uncompressed } from './secp256k1';
import { typedDataHash } from './typedData';
import type { EthereumMessageInput, EthereumTxInput, EthereumTxOutput } from './types';

/**
 * Drops the leading format byte of the 65-byte key, hashes the other 64 and keeps the last 20
 * bytes of the hash.
 */
export const ethereumAddress = (publicKey: Uint8Array): string =>
  getAddress(`0x${bytesToHex(keccak_256(uncompressed(publicKey).slice(1)).slice(-20))}`);

/**
 * Zero counts as given, so an explicit type 0 is not overruled by an access list.
 */
const isGiven = (value: unknown) => value !== undefined && value !== null && value !== '';

function transactionType({ type, maxFeePerGas, maxPriorityFeePerGas, accessList }: EthereumTxInput): number {
  // Two given fees win over a stated type: type 1 with both fees still becomes 2.
  if (isGiven(maxFeePerGas) && isGiven(maxPriorityFeePerGas)) return 2;
  if (isGiven(type)) return Number(toBigint(type));
  return Array.isArray(accessList) && accessList.length > 0 ? 1 : 0;
}

export function signEthereumTransaction(privateKey: Uint8Array, input: EthereumTxInput): EthereumTxOutput {
  const type = transactionType(input);
  const chainId = toBigint(input.chainId, 'invalid_chain_id');
  // Without a chain id the signature would be valid on every chain.
  if (chainId === 0n) throw new Error('invalid_chain_id');
  if (type > 2) throw new Error('transaction_type_not_supported');
  const fields: TransactionLike = {
    type,
    chainId,
    to: input.to || null,
    nonce: Number(toBigint(input.nonce, 'invalid_nonce')),
    gasLimit: toBigint(input.gasLimit, 'invalid_gas'),
    value: toBigint(input.value),
    data: input.data ? `0x${bytesToHex(fromHex(input.data, 'invalid_data'))}` : '0x',
  };
  if (type === 2) {
    fields.maxFeePerGas = toBigint(input.maxFeePerGas, 'invalid_fee');
    fields.maxPriorityFeePerGas = toBigint(input.maxPriorityFeePerGas, 'invalid_fee');
  } else {
    fields.gasPrice = toBigint(input.gasPrice, 'invalid_fee');
  }
  // Without a receiver the value would go to a contract that can do nothing with it.
  if (!fields.to && fields.data === '0x') throw new Error('invalid_address');
  // A legacy transaction has no place for an access list, so one given with type 0 is dropped.
  if (type > 0) fields.accessList = (input.accessList as AccessListish | undefined) ?? [];

  return orFail('invalid_transaction', () => {
    const transaction = Transaction.from(fields);
    const { compact, recovery } = signHash(hexToBytes(transaction.unsignedHash.slice(2)), privateKey);
    // `compact` is r followed by s, 32 bytes each. Ethers wants 27 or 28 here and works the chain
    // id into a legacy `v` itself: recovery 0 on chain 1 is serialized as 37.
    transaction.signature = {
      r: `0x${bytesToHex(compact.slice(0, 32))}`,
      s: `0x${bytesToHex(compact.slice(32))}`,
      v: 27 + recovery,
    };
    return { sign: transaction.serialized, hash: transaction.hash ?? '' };
  });
}

export function personalMessageHash(bytes: Uint8Array, chain = 'Ethereum'): Uint8Array {
  // The length counts bytes, not characters: "héllo" gives 6.
  const header = utf8ToBytes(`\x19${chain} Signed Message:\n${bytes.length}`);
  return keccak_256(concatBytes(header, bytes));
}

function messageHash({ kind, data, isHex: hasHexFlag }: EthereumMessageInput): Uint8Array {
  if (kind === 'typed') {
    return typedDataHash(data);
  }
  // Hex that does not parse is signed as text, even with the flag: "0x123" becomes five
  // characters.
  const isBytes = isHex(data) && data.length > 0 && (hasHexFlag || data.startsWith('0x'));
  return personalMessageHash(isBytes ? fromHex(data) : utf8ToBytes(data));
}

export const signEthereumMessage = (privateKey: Uint8Array, input: EthereumMessageInput): string =>
  `0x${signHashToHex(messageHash(input), privateKey)}`;

/** The address that signed `data`: typed data or a hash with `isHex`, else a personal message. */
export function recoverEthereumSigner(input: { data: string; signature: string; isHex?: boolean }): string {
  // Hashing stays outside `orFail`, so bad data keeps its own message and only a bad signature
  // gives "invalid_signature".
  const hash = messageHash({ kind: input.isHex ? 'typed' : 'personal', data: input.data });
  const signature = `0x${input.signature.replace(/^0x/i, '')}`;
  return orFail('invalid_signature', () => recoverAddress(hash, signature));
}
