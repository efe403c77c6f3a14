/*
 * Prepares and checks the data for a contract call that deposits for several validators at once.
 * checkDepositOwner compares credentials and recomputed roots, then verifies the signatures;
 * encodeContract packs the same validators into one call. The encoding checks no ownership itself,
 * so the check has to come first.
 */
import { Interface } from 'ethers/abi';
import { sha256 } from 'ethers/crypto';
import { concat, dataSlice } from 'ethers/utils';
import { GOERLI_CHAIN_ID, MAINNET_CHAIN_ID } from '@/base/caip2';
import { delay } from '@/services/tasks/tasks';
import type { AssignedValidator } from '../stakingTypes';
import { DEPOSIT_AMOUNT, hashPair, isDepositSigned, pad } from './depositSignature';
import { hexPrefix, trimHexPrefix } from './withdrawalCredential';

export const MAINNET_CONTRACT_ADDRESS = '0xbF1556A7D625654E3D64d1f0466A60A697FAc178';
export const GOERLI_CONTRACT_ADDRESS = '0x73de4cD3458d12202E61aAe5370A7AaF0705a2De';

/**
 * Object keys are strings, so 5 and "5" find the same address.
 */
export const CONTRACT_ADDRESS_MAP: Record<number | string, string> = {
  [MAINNET_CHAIN_ID]: MAINNET_CONTRACT_ADDRESS,
  [GOERLI_CHAIN_ID]: GOERLI_CONTRACT_ADDRESS,
};

/** The contract that deposits for several validators at once. */
export const ABI = [
  'constructor(address depositContractAddr, uint256 initialFee)',
  'function batchDeposit(bytes pubkeys, bytes withdrawal_credentials, bytes signatures, bytes32[] deposit_data_roots) payable',
  'function changeFee(uint256 newFee)',
  'function fee() view returns (uint256)',
  'function owner() view returns (address)',
  'function pause()',
  'function unpause()',
  'function renounceOwnership()',
  'function paused() view returns (bool)',
  'function transferOwnership(address newOwner)',
  'function withdraw(address receiver)',
  'event FeeChanged(uint256 previousFee, uint256 newFee)',
  'event FeeCollected(address indexed payee, uint256 weiAmount)',
  'event OwnershipTransferred(address indexed previousOwner, address indexed newOwner)',
  'event Paused(address account)',
  'event Unpaused(address account)',
  'event Withdrawn(address indexed payee, uint256 weiAmount)',
];

export function getContractAddress(chainId: number | string): string {
  const address = CONTRACT_ADDRESS_MAP[chainId];
  // Throws on an unlisted network, so that no caller goes on without an address.
  if (!address) throw new Error('Cannot find the address of contract in the current node env.');
  return address;
}

/** The contract takes one withdrawal credential for all validators. */
export function encodeContract(validators: AssignedValidator[]): string {
  // Only this credential is written into the call, so all validators must share it;
  // checkDepositOwner makes sure of that.
  const [first] = validators;
  if (!first) throw new Error('Validators not found');
  // Keys, signatures and roots are joined in the order of the list, which keeps the parts of one
  // validator at the same place in each.
  return new Interface(ABI).encodeFunctionData('batchDeposit', [
    concat(validators.map(({ pubkey }) => hexPrefix(pubkey))),
    hexPrefix(first.withdrawal_credentials),
    concat(validators.map(({ signature }) => hexPrefix(signature))),
    validators.map((validator) => hexPrefix(validator.deposit_data_root)),
  ]);
}

/** The hash by which the deposit contract checks a deposit of 32 ether; with "0x". */
export function getDepositDataRoot({
  pubkey,
  signature,
  withdrawal_credentials: credential,
}: Pick<AssignedValidator, 'pubkey' | 'signature' | 'withdrawal_credentials'>): string {
  const signed = hexPrefix(signature);
  // A signature has 96 bytes: the first 64 are hashed as they are, the last 32 are padded to 64,
  // and the two hashes are joined into one.
  const signatureRoot = hashPair(sha256(dataSlice(signed, 0, 64)), sha256(pad(dataSlice(signed, 64), 64)));
  // The left half joins the hashed key, padded from 48 to 64 bytes, with the credential; the right
  // half joins the amount with the signature root. Swapping any pair changes the root.
  return hashPair(
    hashPair(sha256(pad(hexPrefix(pubkey), 64)), hexPrefix(credential)),
    hashPair(pad(DEPOSIT_AMOUNT, 32), signatureRoot),
  );
}

/** Without "0x", in lower case. */
export const normalizeHex = (hex: string) => trimHexPrefix(hexPrefix(hex)).toLowerCase();

/** Throws unless each deposit makes a validator whose ether this credential alone can withdraw. */
export async function checkDepositOwner(
  validators: AssignedValidator[],
  credential: string,
  chainId: number | string,
): Promise<void> {
  // The credential alone is not enough: the root could have been made for another one, so it is
  // computed anew from the validator's own fields.
  const isOwn = (validator: AssignedValidator) =>
    normalizeHex(validator.withdrawal_credentials) === normalizeHex(credential) &&
    normalizeHex(validator.deposit_data_root) === normalizeHex(getDepositDataRoot(validator));
  // The quick comparisons cover the whole list before any slow signature check, and one mismatch
  // refuses all. An empty list passes here, but encodeContract throws on it.
  if (!validators.every(isOwn)) throw new Error('withdrawal_credentials_dosent_match');
  for (const validator of validators) {
    // A phone reckons for a moment with each: in between it draws the page.
    await delay(0);
    // Depends on the chain too: a deposit signed for another network is refused.
    if (!isDepositSigned(validator, chainId)) throw new Error('invalid_validator_signature');
  }
}
