import { matches } from '@/base/text';
import type { Blind } from '@/wallet/signer/facts/facts';
import type { SignedData } from './signedData';

const isHash = matches(/^0x[\da-f]{64}$/i);

/** Hashes in place of what they stand for: Blur's lists of orders, and messages of an account with code. */
export function readHashes({ message }: SignedData): Blind[] {
  const members = Object.entries(message);
  const isAll = members.every(([, value]) => isHash(value));
  const hashes = members.filter(([name, value]) => isHash(value) && (isAll || /root$/i.test(name)));
  return hashes.map(([, hash]) => ({ kind: 'blind', data: String(hash) }));
}
