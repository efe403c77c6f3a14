import { sha256 } from 'ethers/crypto';
import { isHexPrefixed } from '@/chains/ethereum/callData';

/** Marks a credential that a BLS key can withdraw with. */
export const BLS_WITHDRAWAL_PREFIX = '0x00';

/** Drops the first two characters, whatever they are. */
export const trimHexPrefix = (text: string): string => text.slice(2);

export const hexPrefix = (text: string): string => (isHexPrefixed(text) ? text : `0x${text}`);

/** A wallet can have been stored before its key was known. */
export const hasPublicKey = (publicKey: unknown): publicKey is string =>
  typeof publicKey === 'string' && publicKey !== '' && publicKey !== '0x';

/** Who can withdraw a validator's ether, as the provider writes it: 64 hexadecimal digits without "0x". */
export function parsePubKey2WithdrawalCredential(publicKey: string): string {
  const digest = sha256(hexPrefix(publicKey));
  return trimHexPrefix(BLS_WITHDRAWAL_PREFIX + digest.slice(BLS_WITHDRAWAL_PREFIX.length)).toLowerCase();
}
