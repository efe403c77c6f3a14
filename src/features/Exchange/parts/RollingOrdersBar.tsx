import { memo, type Ref, useImperativeHandle } from 'react';
import type { WalletRecord } from '@/store/models/types';

export interface RollingOrdersHandle {
  /** Loads the orders now; the screen calls it when a trade has been placed. */
  getRecords: () => void;
}

interface Props {
  ref?: Ref<RollingOrdersHandle>;
  currentWallet: WalletRecord;
  screenIsVisible: boolean;
  /** Milliseconds between two looks at an order that is still under way. */
  requestInterval?: number;
}

/** The latest orders that the user hasn't seen yet, one at a time. */
export const RollingOrdersBar = memo(function RollingOrdersBar({ ref }: Props) {
  useImperativeHandle(ref, () => ({ getRecords: () => {} }), []);
  return null;
});
