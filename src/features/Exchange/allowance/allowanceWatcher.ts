import type { ChainId } from '@/base/caip2';
import { ADDRESS_ETH } from '@/base/constants';
import { eventBus } from '@/base/eventBus';
import { fromDecimalToUnit } from '@/base/format/numbers';
import type { Numeric } from '@/base/math';
import { compareAddress } from '@/chains/ethereum/callData';
import { getNonceAndGasPrice } from '@/features/Exchange/rules/nonceAndGasPrice';
import { calculateMinerFee, QUANDREL_PROTOCOL } from '@/features/Exchange/rules/orderMath';
import type { AllowanceWatcher } from '@/features/Exchange/rules/validateTrade';
import { t } from '@/i18n/translate';
import { PeriodicTask } from '@/services/tasks/tasks';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { getAssetBalanceBN, getSourceTokenBalanceBN } from '@/store/tokens/tokenSelectors';
import { type AllowanceChangeEvent, describePending } from './allowancePendings';
import { getApproveGas, isApprovalRefused, updateApproveGasAsync } from './approval';
import {
  type AllowanceAndPending,
  type AllowanceToken,
  getAllowanceAndPendingAsync,
  isEnough,
} from './readAllowance';

/** Nothing of a token before the exchange's list is there. */
export type MaybeToken = Partial<AllowanceToken>;

interface AllowanceQuery {
  token: MaybeToken;
  address: string;
  /** What is sold, in whole units; any allowance is enough for nothing. */
  amount?: Numeric;
}

interface Approver {
  isTorvi: boolean;
}

interface ApprovalNeeds {
  refuel: boolean;
  needApprove: boolean;
  /** The token's contract takes no new allowance before the old one has been closed. */
  isOldOneInTheWay?: boolean;
}

/** What the exchange asks of the watcher; every answer is of the latest state. */
export interface AllowanceAreaHandle extends AllowanceWatcher {
  /** Resolves to nothing when the allowance can't be read. */
  getAllowanceAndPendingAsync: (query: AllowanceQuery) => Promise<AllowanceAndPending | undefined>;
  getAllowanceAndPendingWithoutErrorToast: (query: AllowanceQuery) => Promise<AllowanceAndPending | false>;
  getAllowanceAndPendingWrapAsync: (query: AllowanceQuery) => Promise<AllowanceAndPending | false>;
  getNeedApproveHelper: (
    query: Approver & { token: MaybeToken; allowanceAndPending: AllowanceAndPending },
  ) => boolean;
  isGasFeePayableForApprove: () => boolean;
  /** Whether the approval must be paid for in another way than by the wallet's ether. */
  getRefuelHelper: (query: Approver & AllowanceAndPending) => boolean;
  /** Rejects when the allowance can't be read. Without an amount, what the user has typed counts. */
  getRefuelAndNeedApproveAsync: (query: Approver & { amount?: Numeric }) => Promise<ApprovalNeeds>;
}

export interface AllowanceSubject {
  /** The token that the user sells. */
  token: MaybeToken;
  /** As it is typed. */
  amount?: string;
  address: string;
  wallet: WalletRecord;
  network: NetworkRecord;
}

const POLL_INTERVAL = 15_000;
const ETH_DECIMALS = 18;
const NOTHING_TO_APPROVE: AllowanceAndPending = { enough: true, pendingTx: '' };

/** Ether needs no approval, and neither does what the wallet doesn't hold. */
export const isApprovable = (
  token: MaybeToken,
  wallet: WalletRecord,
  chainId: ChainId,
): token is AllowanceToken =>
  Boolean(token.contractAddress) &&
  !compareAddress(token.contractAddress, ADDRESS_ETH) &&
  !getSourceTokenBalanceBN(token.contractAddress ?? '', wallet, chainId).isZero();

/** Tells whose allowance of which token is meant. */
export const getSubjectKey = ({ token, address, network }: Omit<AllowanceSubject, 'wallet'>): string =>
  [token.contractAddress, address, network.chainId].join('-').toLowerCase();

/** Keeps the state of one allowance, that of the subject which the function gives at the time. */
export function watchAllowance(getSubject: () => AllowanceSubject) {
  let known = { key: '', state: NOTHING_TO_APPROVE };
  let poll: PeriodicTask | undefined;

  async function ask({
    token,
    address,
    amount = getSubject().amount,
  }: AllowanceQuery): Promise<AllowanceAndPending | undefined> {
    const { wallet, network } = getSubject();
    if (!isApprovable(token, wallet, network.chainId)) return NOTHING_TO_APPROVE;
    const key = getSubjectKey({ token, address, network });
    try {
      const walletAddress = address.toLowerCase();
      const state = await getAllowanceAndPendingAsync({
        token,
        amount,
        walletAddress,
        protocol: QUANDREL_PROTOCOL,
      });
      // The user may have chosen another token or wallet meanwhile.
      if (key === getSubjectKey(getSubject())) known = { key, state };
      return state;
    } catch {
      return undefined;
    }
  }

  /** As it was read, held against what is typed by now. */
  function getState(): AllowanceAndPending {
    const { token, amount } = getSubject();
    const { state } = known;
    return state.allowance ? { ...state, enough: isEnough(state.allowance, token, amount) } : state;
  }

  const askQuietly = async (query: AllowanceQuery) => (await ask(query)) ?? false;

  async function askInPlaceOfPoll(query: AllowanceQuery) {
    poll?.pause();
    try {
      return await askQuietly(query);
    } finally {
      poll?.resume();
    }
  }

  const needsApproval: AllowanceAreaHandle['getNeedApproveHelper'] = ({
    isTorvi,
    token,
    allowanceAndPending,
  }) => {
    const { wallet, network } = getSubject();
    const { enough, pendingTx } = allowanceAndPending;
    return !isTorvi && !enough && !pendingTx && isApprovable(token, wallet, network.chainId);
  };

  /** While no price is known, only an empty wallet surely can't pay. */
  function canPayApproval(): boolean {
    const { token, address, wallet, network } = getSubject();
    const fee = calculateMinerFee(
      getApproveGas(token.contractAddress, address),
      getNonceAndGasPrice(address),
    );
    const balance = getAssetBalanceBN(ADDRESS_ETH, wallet, network.chainId);
    return fee.isNaN() ? balance.isGreaterThan(0) : balance.gte(fromDecimalToUnit(fee, ETH_DECIMALS));
  }

  /** An approval is due when there is none, and again once a close has landed. */
  const needsRefuel: AllowanceAreaHandle['getRefuelHelper'] = ({ pendingTx, enough, isTorvi }) =>
    !isTorvi && enough === Boolean(pendingTx) && !canPayApproval();

  const handle: AllowanceAreaHandle = {
    getAllowanceAndPendingAsync: ask,
    getAllowanceAndPendingWithoutErrorToast: askQuietly,
    getAllowanceAndPendingWrapAsync: askInPlaceOfPoll,
    getCurrentAllowanceAndPending: getState,
    getAllowanceNoticeDesc: ({ enough, pendingTx, isTorvi }) => {
      if (pendingTx) return describePending(getSubject().token.symbol, enough);
      return isTorvi && !enough ? t('quandrel_need_allowance') : '';
    },
    getNeedApproveHelper: needsApproval,
    currentNeedApprove: ({ isTorvi }) =>
      needsApproval({ isTorvi, token: getSubject().token, allowanceAndPending: getState() }),
    isGasFeePayableForApprove: canPayApproval,
    getRefuelHelper: needsRefuel,
    getRefuelAndNeedApproveAsync: async ({ isTorvi, amount }) => {
      if (isTorvi) return { refuel: false, needApprove: false };
      const { token, address } = getSubject();
      const state = await ask({ token, address, amount });
      if (!state) throw new Error(t('quandrel_network_request_failed'));
      const needApprove = needsApproval({ isTorvi, token, allowanceAndPending: state });
      await updateApproveGasAsync(token.contractAddress, needApprove, address);
      const isOpen = needApprove && state.allowance !== undefined && isEnough(state.allowance, token, 0);
      const isOldOneInTheWay = isOpen && isApprovalRefused(token.contractAddress, address);
      return { refuel: needsRefuel({ isTorvi, ...state }), needApprove, isOldOneInTheWay };
    },
  };

  function handleChange({
    walletAddress,
    contractAddress,
    protocol,
    enough,
    pendingTx,
  }: AllowanceChangeEvent) {
    const { token, address } = getSubject();
    const isOurs =
      protocol === QUANDREL_PROTOCOL &&
      compareAddress(walletAddress, address) &&
      compareAddress(contractAddress, token.contractAddress);
    if (!isOurs) return;
    known = { key: getSubjectKey(getSubject()), state: { enough, pendingTx } };
    void askInPlaceOfPoll({ token, address });
  }

  return {
    handle,
    /** Gives the function that ends the watch. */
    start: () => {
      const task = new PeriodicTask<unknown>(() => void ask(getSubject()), null, POLL_INTERVAL, true);
      poll = task;
      eventBus.on('Allowance/change', handleChange);
      return () => {
        task.remove();
        eventBus.removeListener('Allowance/change', handleChange);
      };
    },
    /** To be called when the subject has become another one, and when it is shown or hidden. */
    follow: ({ isExempt, isHidden }: { isExempt: boolean; isHidden: boolean }) => {
      poll?.pause();
      if (isExempt) known = { key: '', state: NOTHING_TO_APPROVE };
      if (isExempt || isHidden) return undefined;
      const key = getSubjectKey(getSubject());
      if (known.key === key) {
        poll?.resume();
        return undefined;
      }
      known = { key, state: NOTHING_TO_APPROVE };
      let isCurrent = true;
      ask(getSubject()).then(() => {
        if (isCurrent) poll?.resume();
      });
      return () => {
        isCurrent = false;
      };
    },
  };
}
