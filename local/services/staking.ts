/*
 * Sells validators and reports on them as a staking provider does. An order comes in through
 * `applyOrder`, its validators are handed out by `searchOrderByRetry`, and `createTx` attaches the
 * deposit's transaction. No timer runs: before a known call is answered, the receipts of reported
 * deposits are looked up, and a validator's status follows from the time since its deposit was
 * seen. The orders live in the shared state and are changed in place.
 */
import { bls12_381 } from '@noble/curves/bls12-381.js';
import { formatEther, hexlify, randomBytes } from 'ethers';
import { MAINNET_CHAIN_ID } from '@/base/caip2';
import { getDepositDataRoot, MAINNET_CONTRACT_ADDRESS } from '@/features/Staking/purchase/depositData';
import { toSignedPoint } from '@/features/Staking/purchase/depositSignature';
import type { DepositReport, OrderRequest } from '@/features/Staking/stakingProviderClient';
import type { AssignedValidator } from '@/features/Staking/stakingTypes';
import { type Chains, VALIDATOR_FEE } from '../ethereum/chains';
import { type MakeService, Refusal } from './service';

/**
 * The stage of an order isn't stored but follows from `createdAt`, `deposit` and `paidAt`.
 */
export interface StakingOrder extends OrderRequest {
  orderId: string;
  createdAt: number;
  /** Made when the order comes in, and told some time later. */
  validators: AssignedValidator[];
  /**
   * Missing until the app reports its transaction; a later report replaces it.
   */
  deposit?: DepositReport;
  /** When the deposit was first seen in a block. */
  paidAt?: number;
}

/**
 * Counted from the order's creation, while the two limits below count from `paidAt`.
 */
const ASSIGNED_AFTER_MS = 3000;
/** After the deposit. */
const PENDING_AFTER_MS = 10_000;
const ACTIVE_AFTER_MS = 40_000;
const DAY_MS = 24 * 3600 * 1000;
const ETHER_PRICE = 2500;
const RATE = 0.045;
/**
 * Also bounds the work of one call, since `applyOrder` makes a key pair and a signature for each
 * validator before it answers.
 */
const MAX_VALIDATORS = 100;

/**
 * The prices are in ether, as text. An unavailable plan is shown to the app, but `applyOrder`
 * refuses it.
 */
const plans = [
  { title: '12 months', payingDays: 360, unitPrice: formatEther(VALIDATOR_FEE), available: true },
  { title: '24 months', payingDays: 720, unitPrice: formatEther(VALIDATOR_FEE * 2n), available: false },
];

/**
 * The length is in bytes: 12 give 24 digits, without the 0x.
 */
const randomHex = (length: number) => hexlify(randomBytes(length)).slice(2);

/** Its deposit is signed for the main network. */
export function makeValidator(credential: string): AssignedValidator {
  // Ethereum's deposits need this variant, with public keys of 48 bytes and signatures of 96.
  const { longSignatures } = bls12_381;
  const { secretKey, publicKey } = longSignatures.keygen();
  const deposit = { pubkey: publicKey.toHex(), withdrawal_credentials: credential };
  const signature = longSignatures.sign(toSignedPoint(deposit, MAINNET_CHAIN_ID), secretKey).toHex();
  const keys = { ...deposit, signature };
  // The root is made from the signature too, so it has to come last. Its 0x is cut off to match
  // the other fields, and the amount is 32 ether in gwei.
  return { ...keys, deposit_data_root: getDepositDataRoot(keys).slice(2), amount: 32_000_000_000 };
}

/** Looks whether the deposits that were reported have been made. */
async function follow(orders: StakingOrder[], chains: Chains): Promise<void> {
  for (const order of orders) {
    // Skipping paid orders keeps `paidAt` at the first sighting; a new value would start the
    // statuses over.
    if (!order.deposit || order.paidAt) continue;
    const { toAddress, txHash } = order.deposit;
    const chain = toAddress === MAINNET_CONTRACT_ADDRESS ? chains.ethereum : chains.goerli;
    const receipt = await chain.request<{ status: string } | null>('eth_getTransactionReceipt', [txHash]);
    // A deposit without a receipt, or with a failed one, stays unpaid and is looked up again at
    // the next call.
    if (receipt?.status === '0x1') order.paidAt = Date.now();
  }
}

/**
 * A deposit seen 9 seconds ago is still "deposited", from 10 seconds on it is "pending", and from
 * 40 on "active".
 */
function getStatus({ paidAt }: StakingOrder): string {
  if (!paidAt) return 'reserved';
  const age = Date.now() - paidAt;
  if (age < PENDING_AFTER_MS) return 'deposited';
  return age < ACTIVE_AFTER_MS ? 'pending' : 'active';
}

/**
 * All validators of an order share its status. They expire by the order's creation and not by its
 * payment.
 */
function describeValidators(order: StakingOrder) {
  const status = getStatus(order);
  const isActive = status === 'active';
  return order.validators.map(({ pubkey }) => ({
    validator: pubkey,
    status,
    apy: isActive ? 4.5 : undefined,
    uptime: isActive ? 99.9 : undefined,
    expired_at: new Date(order.createdAt + order.payingDays * DAY_MS).toISOString(),
    slashed: false,
    balance: order.paidAt ? '32' : '0',
  }));
}

const simulate = (count: number) =>
  [30, 180, 360].map((days) => {
    // Simple interest: one validator over 360 days earns 32 * 0.045 * 360 / 365, about 1.42 ether,
    // for a total of 33.42.
    const earn = (32 * count * RATE * days) / 365;
    const totalEth = 32 * count + earn;
    return { days, earn, totalEth, totalDollar: totalEth * ETHER_PRICE };
  });

/** Sells validators: it assigns them after a while, and runs them once their deposits are made. */
export const staking: MakeService = ({ url, state, chains }) => {
  const orders = state.stakingOrders;
  const findOrder = (orderId: string) => {
    const order = orders.find((known) => known.orderId === orderId);
    if (!order) throw new Refusal(400, { error: { message: 'The order does not exist' } });
    return order;
  };
  const findOwn = (credentials: string[]) =>
    orders.filter(({ withdrawCredential }) => credentials.includes(withdrawCredential));

  const answers: Record<string, (body: never) => unknown> = {
    balancesAndEarn({ withdrawIds }: { withdrawIds: string[] }) {
      // Unpaid orders don't count: a paid order for two validators and an unpaid one for three
      // give "64".
      const paid = findOwn(withdrawIds).filter(({ paidAt }) => paidAt);
      const balance = paid.reduce((sum, { validatorsAmount }) => sum + 32 * validatorsAmount, 0);
      return { balances: String(balance), earn: '0' };
    },
    apy: () => ({ sp_apy: '4.50', global_apy: '4.20', stake_ratio: '28.30' }),
    profile: () => ({
      canStake: true,
      horn: {
        content: 'New validators start within a day.',
        url: `${url}/hosts/sites/staking`,
        closeStakeServer: false,
      },
      purchasePlans: plans.map((plan) => ({
        ...plan,
        dollarPrice: Number(plan.unitPrice) * ETHER_PRICE,
        source: 'CoinGecko',
        ethPrice: ETHER_PRICE,
      })),
    }),
    simulatedYield: ({ amount }: { amount: number }) => simulate(amount),
    applyOrder({ withdrawCredential, address, validatorsAmount, payingDays }: OrderRequest) {
      const isKnown = plans.some((plan) => plan.available && plan.payingDays === payingDays);
      const isCount =
        Number.isInteger(validatorsAmount) && validatorsAmount > 0 && validatorsAmount <= MAX_VALIDATORS;
      // The credential is 32 bytes in lower case without 0x. `findOwn` compares it letter for
      // letter, so one spelling has to hold.
      if (!isKnown || !isCount || !/^00[\da-f]{62}$/.test(withdrawCredential)) {
        throw new Refusal(400, { error: { message: 'Invalid order' } });
      }
      // The fields are picked by name, so that nothing else from the request gets into the state.
      const order: StakingOrder = {
        ...{ withdrawCredential, address, validatorsAmount, payingDays },
        orderId: randomHex(12),
        createdAt: Date.now(),
        validators: Array.from({ length: validatorsAmount }, () => makeValidator(withdrawCredential)),
      };
      orders.push(order);
      return { orderId: order.orderId };
    },
    searchOrderByRetry({ orderId }: { orderId: string }) {
      const { createdAt, validators } = findOrder(orderId);
      // The validators exist already, but for the first three seconds the list is empty and the
      // app has to ask again.
      const isAssigned = Date.now() - createdAt > ASSIGNED_AFTER_MS;
      return { orderId, assignedValidators: isAssigned ? validators : [] };
    },
    createTx(report: DepositReport) {
      findOrder(report.orderId).deposit = report;
      return { orderId: report.orderId };
    },
    // Newest first. This status stays at "deposited" once paid; the later stages are told per
    // validator.
    ordersByWithdrawalId: ({ withdrawalIds }: { withdrawalIds: string[] }) =>
      findOwn(withdrawalIds)
        .toReversed()
        .map((order) => ({
          origin: 'InfStones',
          orderId: order.orderId,
          createAt: new Date(order.createdAt).toISOString(),
          orderStatus: order.paidAt ? 'deposited' : 'reserved',
          txHash: order.deposit?.txHash ?? '',
          ethAmount: order.deposit?.amount ?? '',
          validatorNumber: order.validatorsAmount,
        })),
    // Without a status, or with an empty one, all validators are listed.
    allValidatorsByWithdrawalId: ({ withdrawalIds, status }: { withdrawalIds: string[]; status?: string }) =>
      findOwn(withdrawalIds)
        .flatMap(describeValidators)
        .filter((validator) => !status || validator.status === status),
    validatorsByOrderId: ({ orderId }: { orderId: string }) => describeValidators(findOrder(orderId)),
  };

  return {
    async post(path, body) {
      const name = path.slice(1);
      // Looks at own names alone, so that an inherited one such as "constructor" isn't taken for a
      // handler.
      if (!Object.hasOwn(answers, name)) return undefined;
      // Has to finish before the handler runs, so that a deposit mined since the last call already
      // shows in this answer.
      await follow(orders, chains);
      return { data: answers[name]?.(body) };
    },
  };
};
