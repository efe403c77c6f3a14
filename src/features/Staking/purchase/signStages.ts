import { ErrorReporter } from '@/base/errorReporter';
import { messageOf } from '@/base/text';
import { withTimeout } from '@/base/withTimeout';
import { askToPayAgain } from '@/features/Transfer/transferRules';
import { t, tt } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { type RetryOptions, retryGenerator } from '@/services/tasks/tasks';
import { selectWalletsByAddress } from '@/store/wallets/walletSelectors';
import type { ImageSource } from '@/ui/icon/Image';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { icon } from '@/ui/style';
import { Toast } from '@/ui/toast/Toast';
import { forgetRefused } from '@/wallet/senders/refusedPayments';
import { getStakingInfo, updateStakingInfo } from '../stakingInfo';
import { stakingProviderClient } from '../stakingProviderClient';
import { type AssignedValidator, OrderStatus, OrderType, type StakingOrder } from '../stakingTypes';
import { checkDepositOwner, encodeContract, getContractAddress, normalizeHex } from './depositData';
import { findEarlierDeposits, sendDeposit } from './depositSending';
import { type DepositRequest, type SignedDeposit, sign } from './depositSigning';
import { getAssetToken, getPubkey } from './eth2Wallet';
import { isCovered, toWei } from './payment';
import { parsePubKey2WithdrawalCredential } from './withdrawalCredential';

export interface StageContext {
  /** Lets the user leave the run; the callback runs when they do. */
  quit: (onQuit?: () => void) => void;
}

/** A step of a run; it gets what the step before it has answered. */
export interface Stage {
  config: { icon: ImageSource; text: string };
  handler(context: StageContext, previous: unknown): Promise<unknown>;
}

export interface Purchase {
  /** All that the deposit contract gets, in ether. */
  amount: string;
  /** Who pays. */
  address: string;
  password: string;
  validatorCount: number;
  payingDays: number;
  /** The fee that the user was shown, in ether. */
  fee: string;
  chainId: number | string;
  /** The deposit as the user has confirmed it. */
  deposit: DepositRequest['shown'];
  /** Whether the node knows of enough ether for amount and fee. */
  hasBalance: () => Promise<boolean>;
}

interface Order {
  orderId: string;
  withdrawCredential: string;
}

interface AssignedOrder {
  orderId: string;
  assignedValidators: AssignedValidator[];
}

const LIMIT_MS = 360_000;
const REQUEST_TRIES = 5;
const POLL = { maxCount: 360, delay: 1000 };

/** Tries again until the time is over. */
function guard<Result>(
  task: () => Promise<Result>,
  options: RetryOptions = { maxCount: REQUEST_TRIES },
): Promise<Result> {
  let isOver = false;
  const retry = retryGenerator({ ...options, retryCondition: () => !isOver });
  return withTimeout(() => retry(task), LIMIT_MS).finally(() => {
    isOver = true;
  });
}

const report = (outcome: { is_success: boolean; message?: string }, amount: string, gasfee: string) =>
  track('infstones_staking_confirm', { ...outcome, amount, gasfee });

/** Tells of the failure and makes the error that ends the run. */
function fail(message: string, { amount }: Purchase, gasfee: string): Error {
  report({ is_success: false, message }, amount, gasfee);
  return new Error(message);
}

async function makeKey({ address, password, hasBalance }: Purchase): Promise<string> {
  const publicKey = await getPubkey(address, password);
  if (!(await guard(hasBalance))) throw new Error(t('buy_insufficient_balance'));
  return publicKey;
}

async function applyForValidators(
  { address, validatorCount, payingDays }: Purchase,
  publicKey: string,
): Promise<Order> {
  const withdrawCredential = parsePubKey2WithdrawalCredential(publicKey);
  const request = { withdrawCredential, address, validatorsAmount: validatorCount, payingDays };
  return { orderId: await guard(() => stakingProviderClient.applyValidator(request)), withdrawCredential };
}

/** Waits for all validators of the order, and makes sure that they are the user's. */
async function waitForValidators(
  purchase: Purchase,
  { orderId, withdrawCredential }: Order,
): Promise<AssignedOrder> {
  const { validatorCount, fee, chainId } = purchase;
  const { assignedValidators } = await guard(async () => {
    const answer = await stakingProviderClient.queryOrderById(orderId);
    const count = answer.assignedValidators?.length ?? 0;
    if (count < validatorCount) throw fail('Validators not found', purchase, fee);
    return answer;
  }, POLL);
  // A validator that is named twice would be paid twice, and earn as much as one.
  const keys = new Set(assignedValidators.map(({ pubkey }) => normalizeHex(pubkey)));
  if (keys.size !== validatorCount || assignedValidators.length !== validatorCount) {
    throw fail(t('invalid_response'), purchase, fee);
  }
  try {
    await checkDepositOwner(assignedValidators, withdrawCredential, chainId);
  } catch (error) {
    throw fail(tt(messageOf(error)), purchase, fee);
  }
  return { orderId, assignedValidators };
}

async function signDeposit(purchase: Purchase, { assignedValidators }: AssignedOrder, value: string) {
  const { address, password, chainId, deposit } = purchase;
  const data = encodeContract(assignedValidators);
  const signed = await guard(() => sign({ address, password, data, value, chainId, shown: deposit }));
  if (typeof signed.sign !== 'string') throw new Error('The sign must be a string');
  const [wallet] = selectWalletsByAddress(address);
  if (!wallet) throw fail(t('ensure_wallet_imported'), purchase, signed.fee);
  const token = getAssetToken(wallet.id);
  if (!isCovered(token.balance, value, signed.fee)) {
    throw fail(t('buy_insufficient_balance'), purchase, signed.fee);
  }
  return { signed, wallet, token };
}

/** The deposit is on its way: what fails from here on must not look as if nothing had been paid. */
const orReport = <Result>(task: () => Promise<Result>): Promise<Result | undefined> =>
  guard(task).catch((error) => {
    ErrorReporter.captureException(error);
    return undefined;
  });

const reportToProvider = (
  { address, chainId }: Purchase,
  orderId: string,
  amount: string,
  { hash, nonce, type, maxFeePerGas, maxPriorityFeePerGas }: SignedDeposit,
) =>
  orReport(() =>
    stakingProviderClient.createTx({
      orderId,
      amount,
      nonce,
      type,
      fromAddress: address,
      txHash: hash,
      toAddress: getContractAddress(chainId),
      maxFeePerGas: Number(maxFeePerGas),
      maxPriorityFeePerGas: Number(maxPriorityFeePerGas),
    }),
  );

/** Asks before a deposit that a node has refused, and may have made nonetheless, is paid again. */
async function confirmRepetition(purchase: Purchase, value: string): Promise<void> {
  const { address, chainId, fee } = purchase;
  const earlier = await guard(() => findEarlierDeposits({ address, chainId, value }));
  if (earlier.length === 0) return;
  if (!(await askToPayAgain())) throw fail(t('user_canceled'), purchase, fee);
  await forgetRefused(earlier);
}

async function payDeposit(purchase: Purchase, order: AssignedOrder): Promise<void> {
  const { amount, chainId, validatorCount } = purchase;
  const { orderId } = order;
  const value = toWei(amount);
  await confirmRepetition(purchase, value);
  const { signed, wallet, token } = await signDeposit(purchase, order, value);

  const problem = await sendDeposit({ signed, wallet, token, chainId }, guard);
  const message = problem?.message;
  report({ is_success: !problem, ...(message && { message }) }, amount, signed.fee);

  await reportToProvider(purchase, orderId, value, signed);
  const [info, validators = []] = await Promise.all([
    orReport(getStakingInfo),
    orReport(() => stakingProviderClient.getValidatorsByOrderId(orderId)),
  ]);
  if (info) updateStakingInfo(info);
  const own: StakingOrder = {
    id: orderId,
    serviceProvider: 'InfStones',
    createAt: Date.now(),
    status: OrderStatus.RESERVED,
    type: OrderType.BUY,
    hash: signed.hash,
    amount,
    validatorCount,
  };
  const found = info?.orders.find(({ id }) => id === orderId) ?? own;

  NavigationService.pop(5);
  NavigationService.navigateWithoutThrottle({ screen: 'StakingETH2' });
  NavigationService.navigateWithoutThrottle({
    screen: 'OrderDetail',
    passProps: { order: found, validators, isUnpaid: problem?.isRefused ?? false },
  });
  if (message) Toast.show({ type: 'warning', align: 'top', message, duration: PROBLEM_MS });
}

/** Long enough to be read: only this tells why the order is not paid. */
const PROBLEM_MS = 10_000;

/** The steps from the paying address to its validators. */
export const genSignFlowStages = (purchase: Purchase): Stage[] => [
  {
    config: { icon: icon.stageETH2Logo, text: t('create_eth2_wallet') },
    handler: () => makeKey(purchase),
  },
  {
    config: { icon: icon.node, text: t('creating_validate_node') },
    handler: (_context, publicKey: string) => applyForValidators(purchase, publicKey),
  },
  {
    config: { icon: icon.stageSuccess, text: t('create_validator') },
    handler: (_context, order: Order) => waitForValidators(purchase, order),
  },
  {
    config: { icon: icon.stageSend, text: t('send_transaction') },
    handler: (_context, order: AssignedOrder) => payDeposit(purchase, order),
  },
];
