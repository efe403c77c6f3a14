import { Interface } from 'ethers/abi';
import {
  APPROVE_METHOD_ID,
  DECREASE_ALLOWANCE_METHOD_ID,
  DECREASE_APPROVAL_METHOD_ID,
  INCREASE_ALLOWANCE_METHOD_ID,
  INCREASE_APPROVAL_METHOD_ID,
  SAFE_TRANSFER_FROM_METHOD_ID,
  TRANSFER_METHOD_ID,
} from '@/base/constants';
import { addHexPrefix, toHex } from '@/chains/ethereum/callData';
import { tronWebHolder } from '@/chains/providers/providers';

// Tron's contracts take the call data of Ethereum's, with addresses that lack their first byte.

type CallData = string | null | undefined;

export interface DecodedAllowance {
  spenderAddress: string;
  /** In hexadecimal, like the amounts below. */
  value: string;
}

export interface DecodedTransfer {
  to: string;
  value: string;
}

const TRANSFER_FROM_METHOD_ID = '0x23b872dd';

const isCallOf = (methodId: string) => (data: CallData) =>
  Boolean(data) && String(addHexPrefix(data)).toLowerCase().startsWith(methodId);

export const isTRC20Transfer = isCallOf(TRANSFER_METHOD_ID);
export const isTransferFrom = isCallOf(TRANSFER_FROM_METHOD_ID);
export const isSafeTransferFrom = isCallOf(SAFE_TRANSFER_FROM_METHOD_ID);
export const isTokenApprove = isCallOf(APPROVE_METHOD_ID);
export const isTokenIncreaseAllowance = isCallOf(INCREASE_ALLOWANCE_METHOD_ID);
export const isTokenDecreaseAllowance = isCallOf(DECREASE_ALLOWANCE_METHOD_ID);
export const isTokenDecreaseApproval = isCallOf(DECREASE_APPROVAL_METHOD_ID);
export const isTokenIncreaseApproval = isCallOf(INCREASE_APPROVAL_METHOD_ID);

function getTronWeb() {
  if (!tronWebHolder.tronWeb) throw new Error('network_request_failed');
  return tronWebHolder.tronWeb;
}

export const convertAddressFromHex = (address: string): string => getTronWeb().address.fromHex(address);

/** The id of a TRC-10 token travels as the hexadecimal form of its digits. */
export const convertAssetNameToTokenId = (assetName: string): string => getTronWeb().toAscii(assetName);

const toTronAddress = (address: string) => convertAddressFromHex(`41${address.slice(2)}`);

const decodeCall = (fragment: string, method: string, data: CallData) =>
  new Interface([fragment]).decodeFunctionData(method, String(addHexPrefix(data))).toObject();

function checkCall(isExpected: (data: CallData) => boolean, data: CallData): void {
  if (!isExpected(data)) throw new Error('invalid_data');
}

export function decodeAllowanceData(fragment: string, method: string, data: CallData): DecodedAllowance {
  const { spender, value } = decodeCall(fragment, method, data);
  return { spenderAddress: toTronAddress(spender), value: toHex(value) };
}

const decodeAllowance = (method: string, data: CallData) =>
  decodeAllowanceData(`function ${method}(address spender, uint256 value)`, method, data);

export function decodeApproveData(data: CallData): DecodedAllowance {
  checkCall(isTokenApprove, data);
  return decodeAllowance('approve', data);
}

export function decodeIncreaseAllowanceData(data: CallData): DecodedAllowance {
  checkCall(isTokenIncreaseAllowance, data);
  return decodeAllowance('increaseAllowance', data);
}

export const decodeDecreaseAllowanceData = (data: CallData) => decodeAllowance('decreaseAllowance', data);
export const decodeIncreaseApprovalData = (data: CallData) => decodeAllowance('increaseApproval', data);
export const decodeDecreaseApprovalData = (data: CallData) => decodeAllowance('decreaseApproval', data);

export function decodeTransferData(data: CallData): DecodedTransfer {
  checkCall(isTRC20Transfer, data);
  const { to, value } = decodeCall('function transfer(address to, uint256 value)', 'transfer', data);
  return { to: toTronAddress(to), value: toHex(value) };
}

function decodeTransferBetween(method: string, data: CallData): DecodedTransfer & { from: string } {
  const fragment = `function ${method}(address from, address to, uint256 value)`;
  const { from, to, value } = decodeCall(fragment, method, data);
  return { from: toTronAddress(from), to: toTronAddress(to), value: toHex(value) };
}

export function decodeTransferFromData(data: CallData) {
  checkCall(isTransferFrom, data);
  return decodeTransferBetween('transferFrom', data);
}

export function decodeSafeTransferFromData(data: CallData) {
  checkCall(isSafeTransferFrom, data);
  return decodeTransferBetween('safeTransferFrom', data);
}
