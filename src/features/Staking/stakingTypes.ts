import { type TextKey, t } from '@/i18n/translate';

export const INFSTONES_WEBSITE_TITLE = 'InfStones';

export enum OrderType {
  BUY,
  RENEW,
}

export const OrderStatus = { RESERVED: 'reserved', DEPOSITED: 'deposited' } as const;

export const ValidatorStatus = {
  ACTIVE: 'active',
  RESERVED: 'reserved',
  SLASH: 'slash',
  PENDING: 'pending',
  EXITING: 'exiting',
  EXITED: 'exited',
  DEPOSITED: 'deposited',
} as const;

const statusLabels: Record<string, [textKey: TextKey, color: string]> = {
  [ValidatorStatus.ACTIVE]: ['validator_status_active', '#6BC7A1'],
  [ValidatorStatus.RESERVED]: ['validator_status_reserved', '#FFBE54'],
  [ValidatorStatus.SLASH]: ['validator_status_slash', '#FFBE54'],
  [ValidatorStatus.PENDING]: ['validator_status_pending', '#6892A9'],
  [ValidatorStatus.EXITING]: ['validator_status_exiting', '#6892A9'],
  [ValidatorStatus.EXITED]: ['validator_status_exited', '#F45D5D'],
  [ValidatorStatus.DEPOSITED]: ['validator_status_deposit', '#479FF4'],
};

/** A state that the app doesn't know yet shows as the provider names it. */
export function getValidatorStatusLabel(status: string): { text: string; color: string } {
  const label = Object.hasOwn(statusLabels, status) ? statusLabels[status] : undefined;
  return label ? { text: t(label[0]), color: label[1] } : { text: status, color: '#33AA47' };
}

/** What stands behind a number of validators. */
export const getValidatorUnit = (count: number): string =>
  t(count === 1 ? 'validator_unit' : 'validator_units');

export interface StakingOrder {
  serviceProvider: string;
  id: string;
  /** In milliseconds since the epoch. */
  createAt: number;
  status: string;
  type: OrderType;
  hash: string;
  /** In ether. */
  amount: string;
  validatorCount: number;
}

export interface StakingValidator {
  /** Its public key. */
  validator: string;
  status: string;
  /** In percent. */
  apy?: number | string;
  /** In percent. */
  uptime?: number | string;
  /** The end of the paid service. */
  expired_at: string;
  slashed: boolean;
  balance: number | string;
}

/** The deposit data of a validator; texts are hexadecimal, mostly without "0x". */
export interface AssignedValidator {
  pubkey: string;
  signature: string;
  deposit_data_root: string;
  withdrawal_credentials: string;
  /** In gwei. */
  amount: number | string;
}

export interface PurchasePlan {
  planName: string;
  /** In ether for each validator. */
  price: number;
  priceDesc: string;
  /** Who names the price of ether. */
  source: string;
  ethPrice: number;
  /** The days that the plan pays for. */
  expiryDate: number;
}

export interface SimulatedEarn {
  days: number;
  price: string;
  eth: number;
  income: number;
}

export interface StakingNotice {
  content: string;
  url: string;
  closeStakeServer: boolean;
}

export interface StakingInfo {
  assets: { currentAsset: number; income: number; targetIncomeRate: number };
  apy: { infStonesExpectEarningRate: string; currentNetworkEarningRate: string; eth2StakingRate: string };
  purchasePlans: PurchasePlan[];
  canStake: boolean;
  horn: StakingNotice;
  validators: StakingValidator[];
  orders: StakingOrder[];
  simulatedEarns: SimulatedEarn[];
}
