import { bls12_381 } from '@noble/curves/bls12-381.js';
import { ZeroHash } from 'ethers/constants';
import { sha256 } from 'ethers/crypto';
import { concat, dataSlice, getBytes, zeroPadBytes } from 'ethers/utils';
import { GOERLI_CHAIN_ID, MAINNET_CHAIN_ID } from '@/base/caip2';
import type { AssignedValidator } from '../stakingTypes';
import { hexPrefix } from './withdrawalCredential';

type Deposit = Pick<AssignedValidator, 'pubkey' | 'withdrawal_credentials'>;

/** 32 ether in gwei, as a little-endian number. */
export const DEPOSIT_AMOUNT = '0x0040597307000000';

/** With what a chain began: deposits are signed for it for good. */
const FORK_VERSIONS: Record<number | string, string> = {
  [MAINNET_CHAIN_ID]: '0x00000000',
  [GOERLI_CHAIN_ID]: '0x00001020',
};
const DOMAIN_DEPOSIT = '0x03000000';
const SCHEME = 'BLS_SIG_BLS12381G2_XMD:SHA-256_SSWU_RO_POP_';

export const hashPair = (left: string, right: string): string => sha256(concat([left, right]));
export const pad = (bytes: string, length: number): string => zeroPadBytes(bytes, length);

/** What the validator's key signs of a deposit. */
export function toSignedPoint(
  { pubkey, withdrawal_credentials: credential }: Deposit,
  chainId: number | string,
  amount = DEPOSIT_AMOUNT,
) {
  const version = FORK_VERSIONS[chainId];
  if (!version) throw new Error('invalid_chain_id');
  const message = hashPair(
    hashPair(sha256(pad(hexPrefix(pubkey), 64)), hexPrefix(credential)),
    hashPair(pad(amount, 32), ZeroHash),
  );
  const domain = concat([DOMAIN_DEPOSIT, dataSlice(hashPair(pad(version, 32), ZeroHash), 0, 28)]);
  return bls12_381.longSignatures.hash(getBytes(hashPair(message, domain)), SCHEME);
}

/** Whether the validator's own key has signed this deposit, of 32 ether unless told otherwise. The chain keeps the ether of any other. */
export function isDepositSigned(
  { signature, ...deposit }: Deposit & Pick<AssignedValidator, 'signature'>,
  chainId: number | string,
  amount?: string,
): boolean {
  const point = toSignedPoint(deposit, chainId, amount);
  const [signed, key] = [signature, deposit.pubkey].map((hex) => getBytes(hexPrefix(hex)));
  try {
    return Boolean(signed && key && bls12_381.longSignatures.verify(signed, point, key));
  } catch {
    // No points of the curve.
    return false;
  }
}
