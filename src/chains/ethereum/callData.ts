import { keccak256 } from 'ethers/crypto';
import { getBytes, toUtf8String, Utf8ErrorFuncs } from 'ethers/utils';
import { type ChainType, isEthereum } from '@/base/chainTypes';
import {
  APPROVE_METHOD_ID,
  DECREASE_ALLOWANCE_METHOD_ID,
  DECREASE_APPROVAL_METHOD_ID,
  INCREASE_ALLOWANCE_METHOD_ID,
  INCREASE_APPROVAL_METHOD_ID,
  SAFE_TRANSFER_FROM_METHOD_ID,
  TRANSFER_METHOD_ID,
} from '@/base/constants';
import { type Numeric, toBN } from '@/base/math';

export type NonStandNFTInfo = { isNonStandNFT?: boolean } | null | undefined;

export interface DecodedApprove {
  spenderAddress: string;
  /** In hexadecimal. */
  value: string;
}

const ALLOWANCE_METHOD_ID = '0xdd62ed3e';

const allowanceMethodIds = [
  APPROVE_METHOD_ID,
  INCREASE_ALLOWANCE_METHOD_ID,
  DECREASE_ALLOWANCE_METHOD_ID,
  INCREASE_APPROVAL_METHOD_ID,
  DECREASE_APPROVAL_METHOD_ID,
];

const WORD_LENGTH = 64;
const ADDRESS_LENGTH = 40;
/** 2^256 */
const UINT_END = `0x1${'0'.repeat(WORD_LENGTH)}`;

export const isHexPrefixed = (text: string) => text.startsWith('0x');

export const isHexString = (text: unknown): text is string =>
  typeof text === 'string' && /^0x[0-9a-f]*$/i.test(text);

/** Call data that a transaction can carry: none, or whole bytes. */
export const isValidData = (data: unknown) => !data || (isHexString(data) && data.length % 2 === 0);

export const isValidPrivKeyLen = (length: number) => [64, 128, 132].includes(length);

export const addHexPrefix = <Value>(value: Value, chainType: ChainType = 'ETHEREUM'): Value | string =>
  typeof value === 'string' && isEthereum(chainType) && !isHexPrefixed(value) ? `0x${value}` : value;

export const stripHexPrefix = <Value>(value: Value): Value | string =>
  typeof value === 'string' && isHexPrefixed(value) ? value.slice(2) : value;

/** The digits of an amount that a contract can take: a whole number below 2^256. */
function toUintDigits(amount: Numeric): string {
  const number = toBN(amount);
  const isUint = number.isInteger() && !number.isNegative() && number.isLessThan(UINT_END);
  if (!isUint) throw new Error('invalid_number');
  return number.toString(16);
}

export const toHex = (amount: Numeric) => `0x${toUintDigits(amount)}`;

/** The amount as an argument of a contract call. */
export const encodeUint = (amount: Numeric) => toUintDigits(amount).padStart(WORD_LENGTH, '0');

/** The address as an argument of a contract call. */
export function encodeAddress(address: string): string {
  const digits = stripHexPrefix(address);
  if (!/^[0-9a-f]{40}$/i.test(digits)) throw new Error('invalid_address');
  return digits.padStart(WORD_LENGTH, '0');
}

export const compareAddress = (one: unknown, other: unknown): boolean =>
  typeof one === 'string' &&
  typeof other === 'string' &&
  addHexPrefix(one).toUpperCase() === addHexPrefix(other).toUpperCase();

export const generateTxHashBySignature = (signedTx: string) => keccak256(signedTx);

export const isNonStandNftTransfer = (info: NonStandNFTInfo) => Boolean(info?.isNonStandNFT);

export const isERC721Transaction = (data: string | null | undefined) =>
  Boolean(data?.startsWith(SAFE_TRANSFER_FROM_METHOD_ID));

export const isERC20TokenTransfer = (data: string | null | undefined, info?: NonStandNFTInfo) =>
  Boolean(data?.startsWith(TRANSFER_METHOD_ID)) && !isNonStandNftTransfer(info);

export const isERC20TokenApprove = (data: unknown): data is string =>
  typeof data === 'string' && allowanceMethodIds.some((methodId) => data.startsWith(methodId));

/** Null also for data too short for both arguments, which a contract would read as another amount. */
export function decodeApproveData(data: unknown): DecodedApprove | null {
  if (!isERC20TokenApprove(data)) return null;
  const [, spender = '', value = ''] = /^0x[0-9a-f]{8}([0-9a-f]{64})([0-9a-f]{64})/i.exec(data) ?? [];
  return value ? { spenderAddress: `0x${spender.slice(-ADDRESS_LENGTH)}`, value: `0x${value}` } : null;
}

/** An amount given as text is hexadecimal: a whole word, or with "0x" in front. */
export function encodeApproveData(spender: string, amount: Exclude<Numeric, null | undefined>): string {
  const isWord = typeof amount === 'string' && /^[0-9a-f]{64}$/i.test(amount);
  if (typeof amount === 'string' && !isWord && !isHexPrefixed(amount)) throw new Error('invalid_number');
  return `${APPROVE_METHOD_ID}${encodeAddress(spender)}${encodeUint(isWord ? `0x${amount}` : amount)}`;
}

export const encodeApproveQueryData = (spender: string, owner: string) =>
  `${ALLOWANCE_METHOD_ID}${encodeAddress(owner.toLowerCase())}${encodeAddress(spender.toLowerCase())}`;

const HASH_BYTES = 32;

/** The text of a message in hexadecimal; a hash and any other text stay as they are. */
export function convertHexToText(message: string): string {
  const [, digits] = /^(?:0x)?((?:[0-9a-f]{2})*)[0-9a-f]?$/i.exec(message) ?? [];
  if (!digits || digits.length === HASH_BYTES * 2) return message;
  return toUtf8String(getBytes(`0x${digits}`), Utf8ErrorFuncs.replace);
}
