import { type Ref, useImperativeHandle } from 'react';
import type { WalletRecord } from '@/store/models/types';

export interface ExchangeMoreSheetHandle {
  show: () => void;
  hide: () => void;
}

export interface ExchangeMoreSheetProps {
  ref?: Ref<ExchangeMoreSheetHandle>;
  currentWallet: Pick<WalletRecord, 'address'>;
}

/** The user's standing with the exchange, and the ways to all that the trading screen has no room for. */
export function ExchangeMoreSheet({ ref }: ExchangeMoreSheetProps) {
  useImperativeHandle(ref, () => ({ show() {}, hide() {} }), []);
  return null;
}
