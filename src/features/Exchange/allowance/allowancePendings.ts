import type { OneOrMore } from '@/base/lists';
import { t } from '@/i18n/translate';
import { CREATE_ALLOWANCE_PENDING, DELETE_ALLOWANCE_PENDING } from '@/store/models/models';
import { newSessionSelector } from '@/store/selectors';

declare module '@/base/eventBus' {
  interface AppEvents {
    'Allowance/change': [change: AllowanceChangeEvent];
  }
}

/** A change that has been broadcast. */
export interface AllowanceChange {
  walletAddress: string;
  contractAddress: string;
  protocol: string;
  tx: string;
  operateType: 'open' | 'close';
}

/** What "Allowance/change" tells right after a broadcast: the state before the change lands, and its hash. */
export interface AllowanceChangeEvent
  extends Pick<AllowanceChange, 'walletAddress' | 'contractAddress' | 'protocol'> {
  pendingTx: string;
  enough: boolean;
}

/** What is enough until the change lands is being closed. */
export const describePending = (symbol: string | undefined, enough: boolean): string =>
  `${symbol} ${t(enough ? 'allowance_close_pending' : 'allowance_open_pending')}`;

/** Replaces an older change of the same wallet, protocol and token. */
export const createAllowancePending = (payload: OneOrMore<AllowanceChange>) => ({
  type: CREATE_ALLOWANCE_PENDING,
  payload,
});

export const deleteAllowancePending = (payload: { id: string }) => ({
  type: DELETE_ALLOWANCE_PENDING,
  payload,
});

export const selectAllAllowancePendings = newSessionSelector(({ AllowancePending }) =>
  AllowancePending.all().toRefArray(),
);

export const selectAllowancePendingById = newSessionSelector(
  ({ AllowancePending }, id: string | null | undefined) => (id && AllowancePending.withId(id)?.ref) || null,
);
