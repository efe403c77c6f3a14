import { useRef } from 'react';
import {
  shouldEmitTransactionWarning,
  type TransferWarningHandle,
  TransferWarningModal,
} from './TransferWarningModal';

/** The warning before the device's first transfer: the form shows `warning` and asks with the function. */
export function useTransferWarning() {
  const sheet = useRef<TransferWarningHandle>(null);
  return {
    warning: <TransferWarningModal ref={sheet} />,
    /** Resolves true when sending may go on. */
    async checkWarningOnFirstTransaction(): Promise<boolean> {
      if (!(await shouldEmitTransactionWarning()) || !sheet.current) return true;
      sheet.current.check();
      return sheet.current.process();
    },
  };
}
