import { ripemd160 } from '@noble/hashes/legacy.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { hexToBytes } from '@noble/hashes/utils.js';
import { createBase58check } from '@scure/base';
import BigNumber from 'bignumber.js';
import type { Integer } from './types';

export const base58check = createBase58check(sha256);

export const hash160 = (bytes: Uint8Array): Uint8Array => ripemd160(sha256(bytes));

export const isHex = (text: string): boolean => text.length % 2 === 0 && /^(0x)?[\da-f]*$/i.test(text);

/** Bytes of a hex text with or without "0x". */
export function fromHex(text: string, failure = 'invalid_hex'): Uint8Array {
  if (!isHex(text)) throw new Error(failure);
  return hexToBytes(text.replace(/^0x/i, ''));
}

const LARGEST = new BigNumber(2).pow(256);

/**
 * Hex and decimal texts, exponent forms and Long objects alike. Fractions, negative numbers and those that
 * JavaScript has already rounded are refused.
 */
export function toBigint(value: Integer | null | undefined, failure = 'invalid_amount'): bigint {
  if (value === undefined || value === null || value === '') return 0n;
  const number = new BigNumber(value.toString());
  const isRounded = typeof value === 'number' && !Number.isSafeInteger(value);
  if (isRounded || !number.isInteger() || number.isNegative() || number.gte(LARGEST))
    throw new Error(failure);
  return BigInt(number.toFixed(0));
}

/** `message` when `read` fails: the libraries' own messages repeat their input. */
export function orFail<Value>(message: string, read: () => Value): Value {
  try {
    return read();
  } catch {
    throw new Error(message);
  }
}
