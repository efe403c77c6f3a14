import { AssetType, getAssetType } from '@/base/addresses/tronAssets';
import { UNLIMITED_APPROVE_VALUE } from '@/base/constants';
import { formatAmount, fromDecimalToUnit } from '@/base/format/numbers';
import { type Numeric, toBN } from '@/base/math';
import { isolateText } from '@/base/text';
import { getTRC10TokenByAddress, getTRC20TokenByAddress, type TronToken } from '@/chains/tron/assets';
import { t } from '@/i18n/translate';
import { selectAllAssetTokens } from '@/store/tokens/tokenSelectors';
import {
  convertAddressFromHex,
  convertAssetNameToTokenId,
  type DecodedAllowance,
  type DecodedTransfer,
  decodeApproveData,
  decodeDecreaseAllowanceData,
  decodeDecreaseApprovalData,
  decodeIncreaseAllowanceData,
  decodeIncreaseApprovalData,
  decodeSafeTransferFromData,
  decodeTransferData,
  decodeTransferFromData,
  isSafeTransferFrom,
  isTokenApprove,
  isTokenDecreaseAllowance,
  isTokenDecreaseApproval,
  isTokenIncreaseAllowance,
  isTokenIncreaseApproval,
  isTRC20Transfer,
  isTransferFrom,
} from './tronCallData';

/** What a Tron transaction does; calls that none of these names are `OTHER`. */
export const ActionEnum = {
  OTHER: 'OTHER',
  TRANSFER_TRX: 'TRANSFER_TRX',
  TRANSFER_TRC10: 'TRANSFER_TRC10',
  APPROVE: 'approve(address,uint256)',
  INCREASE_ALLOWANCE: 'increaseAllowance(address,uint256)',
  INCREASE_APPROVAL: 'increaseApproval(address,uint256)',
  DECREASE_ALLOWANCE: 'decreaseAllowance(address,uint256)',
  DECREASE_APPROVAL: 'decreaseApproval(address,uint256)',
  TRANSFER_TRC20: 'transfer(address,uint256)',
  TRANSFER_FROM: 'transferFrom(address,address,uint256)',
  SAFE_TRANSFER_FROM: 'safeTransferFrom(address,address,uint256)',
} as const;
export type ActionEnum = (typeof ActionEnum)[keyof typeof ActionEnum];

/** Addresses are hexadecimal, amounts in base units. */
export interface TronContractValue {
  data?: string;
  contract_address?: string;
  to_address?: string;
  amount?: number | string;
  /** The id of a TRC-10 token, in hexadecimal. */
  asset_name?: string;
  /** TRX and a TRC-10 token that a call takes along. */
  call_value?: number | string;
  call_token_value?: number | string;
  token_id?: number | string;
  [field: string]: unknown;
}

export interface TronContract {
  type?: string;
  parameter?: { value?: TronContractValue };
}

const TRX_DECIMALS = 6;

const calls: [isCall: (data?: string) => boolean, type: ActionEnum][] = [
  [isTRC20Transfer, ActionEnum.TRANSFER_TRC20],
  [isTransferFrom, ActionEnum.TRANSFER_FROM],
  [isSafeTransferFrom, ActionEnum.SAFE_TRANSFER_FROM],
  [isTokenApprove, ActionEnum.APPROVE],
  [isTokenIncreaseAllowance, ActionEnum.INCREASE_ALLOWANCE],
  [isTokenDecreaseAllowance, ActionEnum.DECREASE_ALLOWANCE],
  [isTokenDecreaseApproval, ActionEnum.DECREASE_APPROVAL],
  [isTokenIncreaseApproval, ActionEnum.INCREASE_APPROVAL],
];

export function getActionType(contracts: TronContract[]): { type: ActionEnum } {
  const [contract, ...others] = contracts;
  if (!contract || others.length > 0) return { type: ActionEnum.OTHER };
  if (contract.type === 'TransferContract') return { type: ActionEnum.TRANSFER_TRX };
  if (contract.type === 'TransferAssetContract') return { type: ActionEnum.TRANSFER_TRC10 };
  const data = contract.parameter?.value?.data;
  const [, type = ActionEnum.OTHER] = calls.find(([isCall]) => isCall(data)) ?? [];
  return { type };
}

const transferTypes: ActionEnum[] = [
  ActionEnum.TRANSFER_TRX,
  ActionEnum.TRANSFER_TRC10,
  ActionEnum.TRANSFER_TRC20,
  ActionEnum.TRANSFER_FROM,
  ActionEnum.SAFE_TRANSFER_FROM,
];

export const isSupportTransferType = (type: ActionEnum): boolean => transferTypes.includes(type);

/** Decimals that the wallet has had confirmed outweigh those that the explorer tells. */
async function getContractToken(contract: string): Promise<TronToken> {
  const token = await getTRC20TokenByAddress(contract);
  const own = selectAllAssetTokens().find((known) => known.address === contract && known.isDecimalConfirmed);
  return own ? { ...token, decimal: own.decimal } : token;
}

/** Nothing for TRX and for a text that is no token. */
export async function getTronToken(address: string): Promise<TronToken | undefined> {
  const type = getAssetType(address);
  if (type === AssetType.TRC10) return getTRC10TokenByAddress(address);
  if (type === AssetType.TRC20) return getContractToken(address);
  return undefined;
}

const findContractToken = async (address: string) => getTronToken(convertAddressFromHex(address));

/** In whole units. */
export const formatValue = (amount: Numeric, decimals: number = TRX_DECIMALS): string =>
  fromDecimalToUnit(amount, decimals).toFixed();

export function formatApproveValue(value: Numeric, symbol?: string, decimals?: number | null): string {
  const amount = toBN(value);
  if (amount.gte(UNLIMITED_APPROVE_VALUE) || amount.lt(0)) return t('unlimited');
  if (!decimals || amount.isNaN()) return t('unknown');
  if (amount.isZero()) return '0';
  const units = fromDecimalToUnit(amount, decimals);
  const text = units.toFixed(4);
  return [toBN(text).isZero() ? formatAmount(units) : text, symbol && isolateText(symbol)]
    .filter(Boolean)
    .join(' ');
}

export interface AllowanceInfo {
  symbol: string;
  spenderAddress: string;
  /** In hexadecimal. */
  amount: string;
  tokenType?: string;
  decimal: number;
}

const UNKNOWN = 'UNKNOWN';
const NONE = '~';

export async function getAllowanceInfo(
  decode: (data?: string) => DecodedAllowance,
  { data, contract_address = '' }: TronContractValue,
): Promise<AllowanceInfo> {
  const { spenderAddress, value } = decode(data);
  const token = await findContractToken(contract_address).catch(() => undefined);
  if (!token) return { spenderAddress: NONE, symbol: UNKNOWN, amount: NONE, decimal: 0 };
  const { symbol, tokenType, decimal } = token;
  return { symbol: isolateText(symbol), tokenType, decimal, spenderAddress, amount: value };
}

type AllowanceGetter = (value: TronContractValue) => Promise<AllowanceInfo>;
export const getApproveInfo: AllowanceGetter = (value) => getAllowanceInfo(decodeApproveData, value);
export const getIncreaseAllowanceInfo: AllowanceGetter = (value) =>
  getAllowanceInfo(decodeIncreaseAllowanceData, value);
export const getDecreaseAllowanceInfo: AllowanceGetter = (value) =>
  getAllowanceInfo(decodeDecreaseAllowanceData, value);
export const getIncreaseApprovalInfo: AllowanceGetter = (value) =>
  getAllowanceInfo(decodeIncreaseApprovalData, value);
export const getDecreaseApprovalInfo: AllowanceGetter = (value) =>
  getAllowanceInfo(decodeDecreaseApprovalData, value);

export interface TransferInfo {
  to: string;
  symbol: string;
  /** In whole units. */
  amount: string;
  /** None for TRX. */
  tokenType?: string;
}

async function readTransfer(value: TronContractValue, type: ActionEnum): Promise<TransferInfo> {
  const { data, to_address = '', contract_address = '', asset_name = '' } = value;
  const amount = toBN(value.amount);
  const describe = (to: string, moved: Numeric, token: TronToken | undefined): TransferInfo => {
    if (!token || toBN(moved).isNaN()) throw new Error('invalid_data');
    const { symbol, tokenType, decimal } = token;
    return { to, symbol: isolateText(symbol), tokenType, amount: formatValue(moved, decimal) };
  };
  const describeCall = async (call: DecodedTransfer) =>
    describe(call.to, call.value, await findContractToken(contract_address));

  switch (type) {
    case ActionEnum.TRANSFER_TRX:
      if (amount.isNaN()) throw new Error('invalid_data');
      return { to: convertAddressFromHex(to_address), symbol: 'TRX', amount: formatValue(amount) };
    case ActionEnum.TRANSFER_TRC10: {
      const token = await getTronToken(convertAssetNameToTokenId(asset_name));
      return describe(convertAddressFromHex(to_address), amount, token);
    }
    case ActionEnum.TRANSFER_TRC20:
      return describeCall(decodeTransferData(data));
    case ActionEnum.TRANSFER_FROM:
      return describeCall(decodeTransferFromData(data));
    case ActionEnum.SAFE_TRANSFER_FROM:
      return describeCall(decodeSafeTransferFromData(data));
    default:
      throw new Error('invalid_data');
  }
}

/** Never fails: what can't be read is shown as unknown. */
export const getTransferInfo = (value: TronContractValue, type: ActionEnum): Promise<TransferInfo> =>
  readTransfer(value, type).catch(() => ({ to: NONE, symbol: UNKNOWN, amount: NONE }));

export interface CoinAmount {
  /** In whole units; in base units for a token that nobody knows. */
  amount: string;
  symbol: string;
}

/** What leaves the wallet together with a contract call, whatever that call itself moves. */
export async function getCallCoins(value: TronContractValue): Promise<CoinAmount[]> {
  const { call_value, call_token_value, token_id } = value;
  const coins: CoinAmount[] = [];
  if (toBN(call_value).gt(0)) coins.push({ amount: formatValue(call_value), symbol: 'TRX' });
  if (toBN(call_token_value).gt(0)) {
    const token = await getTronToken(String(token_id)).catch(() => undefined);
    coins.push({
      amount: formatValue(call_token_value, token?.decimal ?? 0),
      symbol: (token?.symbol && isolateText(token.symbol)) || `TRC10 #${token_id}`,
    });
  }
  return coins;
}
