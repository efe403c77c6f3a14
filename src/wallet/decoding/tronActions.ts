import { toBN } from '@/base/math';
import {
  convertAddressFromHex,
  decodeApproveData,
  decodeDecreaseAllowanceData,
  decodeDecreaseApprovalData,
  decodeIncreaseAllowanceData,
  decodeIncreaseApprovalData,
  decodeSafeTransferFromData,
  decodeTransferData,
  decodeTransferFromData,
} from '@/wallet/decoding/tronCallData';
import {
  ActionEnum,
  type AllowanceInfo,
  type CoinAmount,
  getApproveInfo,
  getCallCoins,
  getDecreaseAllowanceInfo,
  getDecreaseApprovalInfo,
  getIncreaseAllowanceInfo,
  getIncreaseApprovalInfo,
  getTransferInfo,
  type TransferInfo,
  type TronContractValue,
} from './decode';

// A look-up can fail for the token alone: who is paid or may spend stands in the contract itself.

const TRC721 = 'trc721';

interface WithCoins {
  /** What leaves the wallet besides. */
  coins: CoinAmount[];
  /** Of a token of which each piece is one of its kind. */
  tokenId?: string;
}

export type Allowance = AllowanceInfo & WithCoins;
export type Transfer = TransferInfo & WithCoins;

const getTokenId = (tokenType: string | undefined, value: string) =>
  tokenType === TRC721 ? toBN(value).toFixed() : undefined;

const allowances = {
  [ActionEnum.APPROVE]: [getApproveInfo, decodeApproveData],
  [ActionEnum.INCREASE_ALLOWANCE]: [getIncreaseAllowanceInfo, decodeIncreaseAllowanceData],
  [ActionEnum.DECREASE_ALLOWANCE]: [getDecreaseAllowanceInfo, decodeDecreaseAllowanceData],
  [ActionEnum.INCREASE_APPROVAL]: [getIncreaseApprovalInfo, decodeIncreaseApprovalData],
  [ActionEnum.DECREASE_APPROVAL]: [getDecreaseApprovalInfo, decodeDecreaseApprovalData],
} as const;
export type AllowanceType = keyof typeof allowances;

export const isAllowanceType = (type: ActionEnum): type is AllowanceType => type in allowances;

export async function readAllowance(value: TronContractValue, type: AllowanceType): Promise<Allowance> {
  const [getInfo, decode] = allowances[type];
  const { spenderAddress, value: amount } = decode(value.data);
  const [info, coins] = await Promise.all([getInfo(value), getCallCoins(value)]);
  return { ...info, spenderAddress, amount, coins, tokenId: getTokenId(info.tokenType, amount) };
}

const calls: Partial<Record<ActionEnum, (data?: string) => { to: string; value: string }>> = {
  [ActionEnum.TRANSFER_TRC20]: decodeTransferData,
  [ActionEnum.TRANSFER_FROM]: decodeTransferFromData,
  [ActionEnum.SAFE_TRANSFER_FROM]: decodeSafeTransferFromData,
};

export async function readTransfer(value: TronContractValue, type: ActionEnum): Promise<Transfer> {
  const call = calls[type]?.(value.data);
  const to = call?.to ?? convertAddressFromHex(value.to_address ?? '');
  const [info, coins] = await Promise.all([getTransferInfo(value, type), getCallCoins(value)]);
  return { ...info, to, coins, tokenId: call && getTokenId(info.tokenType, call.value) };
}
