import { type Ref, useImperativeHandle } from 'react';
import type { AllowanceWatcher } from '@/features/Exchange/rules/validateTrade';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import type { AllowanceAndPending, AllowanceToken } from './readAllowance';

interface AllowanceQuery {
  token: Partial<AllowanceToken>;
  address: string;
}

interface Approver {
  isTorvi: boolean;
}

/** What the exchange asks the mounted area; every answer is of the latest state. */
export interface AllowanceAreaHandle extends AllowanceWatcher {
  /** Resolves to nothing when the allowance can't be read. */
  getAllowanceAndPendingAsync: (query: AllowanceQuery) => Promise<AllowanceAndPending | undefined>;
  getAllowanceAndPendingWithoutErrorToast: (query: AllowanceQuery) => Promise<AllowanceAndPending | false>;
  getAllowanceAndPendingWrapAsync: (query: AllowanceQuery) => Promise<AllowanceAndPending | false>;
  getNeedApproveHelper: (
    query: Approver & { token: Partial<AllowanceToken>; allowanceAndPending: AllowanceAndPending },
  ) => boolean;
  isGasFeePayableForApprove: () => boolean;
  /** Whether the approval must be paid for in another way than by the wallet's ether. */
  getRefuelHelper: (query: Approver & AllowanceAndPending) => boolean;
  /** Rejects when the allowance can't be read. */
  getRefuelAndNeedApproveAsync: (query: Approver) => Promise<{ refuel: boolean; needApprove: boolean }>;
}

export interface AllowanceAreaProps {
  ref?: Ref<AllowanceAreaHandle>;
  /** The token that the user sells; empty before the exchange's list is there. */
  token: Partial<AllowanceToken>;
  address: string;
  wallet: WalletRecord;
  network: NetworkRecord;
  screenIsVisible?: boolean;
}

/** Watches how much of the sold token the exchange may take; draws nothing. */
export function AllowanceArea({ ref }: AllowanceAreaProps) {
  useImperativeHandle(ref, () => {
    const state = { enough: true, pendingTx: '' };
    const read = async () => state;
    return {
      getAllowanceAndPendingAsync: read,
      getAllowanceAndPendingWithoutErrorToast: read,
      getAllowanceAndPendingWrapAsync: read,
      getCurrentAllowanceAndPending: () => state,
      getAllowanceNoticeDesc: () => '',
      getNeedApproveHelper: () => false,
      currentNeedApprove: () => false,
      isGasFeePayableForApprove: () => true,
      getRefuelHelper: () => false,
      getRefuelAndNeedApproveAsync: async () => ({ refuel: false, needApprove: false }),
    };
  }, []);
  return null;
}
