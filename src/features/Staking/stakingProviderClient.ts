/*
 * Sends the app's staking requests as POSTs to the ETHEREUM2 host and turns some replies into the
 * shapes of the staking types. Calls go through `ask`, which builds the address and unwraps
 * `data`; the mappers then convert units, dates and digits. Queries by owner depend on withdrawal
 * credentials, derived from the public keys of the selected wallets, and wallets without such a
 * key are skipped. A purchase starts with `applyValidator`, whose order id is then the key for
 * `queryOrderById`, `createTx` and `validatorsByOrderId`. Nothing is cached here.
 */
import { chainTypes } from '@/base/chainTypes';
import { fromDecimalToUnit } from '@/base/format/numbers';
import { type Numeric, RoundingMode, toBN } from '@/base/math';
import { post } from '@/services/http/client';
import { getBlockchainHost } from '@/services/http/hosts';
import { selectLocale } from '@/store/deviceSelectors';
import { selectWalletWithRelatedAddress } from '@/store/wallets/walletSelectors';
import { hasPublicKey, parsePubKey2WithdrawalCredential } from './purchase/withdrawalCredential';
import {
  type AssignedValidator,
  OrderType,
  type SimulatedEarn,
  type StakingNotice,
  type StakingOrder,
  type StakingValidator,
} from './stakingTypes';

export interface OrderRequest {
  withdrawCredential: string;
  /** Who pays. */
  address: string;
  validatorsAmount: number;
  payingDays: number;
}

/**
 * `createTx` posts these fields unchanged, so units and names must already be those the provider
 * expects.
 */
export interface DepositReport {
  fromAddress: string;
  toAddress: string;
  orderId: string;
  /** In wei. */
  amount: string;
  txHash: string;
  nonce: number;
  type: number;
  maxFeePerGas: number;
  maxPriorityFeePerGas: number;
}

export interface ProviderPlan {
  title: string;
  unitPrice: Numeric;
  dollarPrice: number | string;
  source: string;
  ethPrice: Numeric;
  payingDays: number;
  available: boolean;
}

/**
 * The raw row of an order. It stays private to this module; callers get the `StakingOrder` that
 * `toOrder` makes of it.
 */
interface ProviderOrder {
  origin: string;
  orderId: string;
  createAt: string;
  orderStatus: string;
  txHash: string;
  /** In wei; empty while nothing is paid. */
  ethAmount: string;
  validatorNumber: number;
}

/**
 * One ether is 10^18 wei, so an `ethAmount` of 32000000000000000000 becomes "32".
 */
const ETHER_DECIMALS = 18;

/** Never rounds up what the user owns. */
export function toFixed(value: Numeric, places = 4): number {
  const number = toBN(value);
  // Once stored, a value that is no number would stay in every screen.
  if (!number.isFinite()) throw new Error('invalid_response');
  // Digits beyond `places` are cut off, not rounded: 1.23456 gives 1.2345 with the default of
  // four, and 1.99999 gives 1.9999.
  return number.decimalPlaces(places, RoundingMode.ROUND_DOWN).toNumber();
}

/** The credentials under which the provider knows the user's validators. */
export const getWithdrawalCredentials = (): string[] =>
  selectWalletWithRelatedAddress()
    .map(({ publicKey }) => publicKey)
    .filter(hasPublicKey)
    .map(parsePubKey2WithdrawalCredential);

/**
 * `Result` is only a compile-time promise: the reply isn't checked here, so wrong numbers surface
 * first in `toFixed`. A failed `post` rejects through to the caller. Requests without parameters
 * send an empty object.
 */
async function ask<Result>(path: string, body: object = {}): Promise<Result> {
  const url = `${getBlockchainHost(chainTypes.ETHEREUM2)}/${path}`;
  return (await post<{ data: Result }>(url, body)).data;
}

/**
 * Converts the date to milliseconds and the amount from wei to ether. The amount stays a string in
 * plain notation, which keeps its digits exact. Rows from this endpoint carry no kind of their
 * own, so each is marked as BUY.
 */
const toOrder = (order: ProviderOrder): StakingOrder => ({
  serviceProvider: order.origin,
  id: order.orderId,
  createAt: new Date(order.createAt).getTime(),
  status: order.orderStatus,
  type: OrderType.BUY,
  hash: order.txHash,
  amount: fromDecimalToUnit(order.ethAmount, ETHER_DECIMALS).toFixed(),
  validatorCount: order.validatorNumber,
});

/**
 * Copies field by field, so whatever else the provider sends is dropped. The balance is cut to
 * four places and becomes a string: 32.123456 turns into "32.1234", a missing one into "0".
 */
const toValidator = (validator: StakingValidator): StakingValidator => ({
  validator: validator.validator,
  status: validator.status,
  apy: validator.apy,
  uptime: validator.uptime,
  expired_at: validator.expired_at,
  slashed: validator.slashed,
  // One that waits for its deposit may have none yet.
  balance: String(toFixed(validator.balance || 0)),
});

/** The provider from whom validators are bought. */
export const stakingProviderClient = {
  // The key is `withdrawIds` here, while the queries for orders and validators send
  // `withdrawalIds`.
  getBalance: () =>
    ask<{ balances: Numeric; earn: Numeric }>('balancesAndEarn', { withdrawIds: getWithdrawalCredentials() }),

  getProfile: () =>
    ask<{ purchasePlans: ProviderPlan[]; horn: StakingNotice; canStake: boolean }>('profile', {
      languageType: selectLocale(),
    }),

  async getAPY() {
    const rates = await ask<Record<'sp_apy' | 'global_apy' | 'stake_ratio', Numeric>>('apy');
    return { spAPY: rates.sp_apy, globalAPY: rates.global_apy, stakeRatio: rates.stake_ratio };
  },

  // Amounts are cut for display: a `totalDollar` of 1234.567 becomes "$1234.56", and `earn` keeps
  // three places. A single value that isn't finite makes `toFixed` throw, which rejects the whole
  // list.
  async getSimulatedEarn(validatorCount: number): Promise<SimulatedEarn[]> {
    type Earning = { days: number; totalDollar: Numeric; totalEth: Numeric; earn: Numeric };
    const earnings = await ask<Earning[]>('simulatedYield', { amount: validatorCount });
    return earnings.map(({ days, totalDollar, totalEth, earn }) => ({
      days,
      price: `$${toFixed(totalDollar, 2)}`,
      eth: toFixed(totalEth),
      income: toFixed(earn, 3),
    }));
  },

  applyValidator: async (request: OrderRequest): Promise<string> =>
    (await ask<{ orderId: string }>('applyOrder', request)).orderId,

  /** The list of validators is empty until the provider has assigned them. */
  queryOrderById: (orderId: string) =>
    ask<{ orderId: string; assignedValidators: AssignedValidator[] }>('searchOrderByRetry', { orderId }),

  // Unpaid orders have an empty amount and are left out before `toOrder` runs, since there is no
  // wei value to convert.
  async getOrders(): Promise<StakingOrder[]> {
    const withdrawalIds = getWithdrawalCredentials();
    const orders = await ask<ProviderOrder[]>('ordersByWithdrawalId', { withdrawalIds });
    return orders.filter(({ ethAmount }) => ethAmount !== '').map(toOrder);
  },

  // The caller chooses the credentials, unlike in `getOrders`, which reads them from the wallets
  // itself.
  async getValidatorsByWithdrawalCredential(filter: {
    withdrawalIds: string[];
    status?: string;
  }): Promise<StakingValidator[]> {
    const validators = await ask<StakingValidator[]>('allValidatorsByWithdrawalId', filter);
    return validators.map(toValidator);
  },

  createTx: (report: DepositReport) => ask<unknown>('createTx', report),

  // These rows skip `toValidator`, so `balance` arrives as the provider sent it, not cut to four
  // places.
  getValidatorsByOrderId: (orderId: string) => ask<StakingValidator[]>('validatorsByOrderId', { orderId }),
};
