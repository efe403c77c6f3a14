import { useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { doNothing } from '@/base/errorReporter';
import { withTimeout } from '@/base/withTimeout';
import { toFailureText } from '@/chains/failures/failureText';
import { tt } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { AssetTokenRecord } from '@/store/models/types';
import { showAlert } from '@/ui/dialog/showAlert';
import { ExceedLimitErrorMessage } from '@/wallet/signRequest/TransactionQueueService';
import type { useSendCompletion } from './useSendCompletion';

/** What happens between a press on Next and the signing sheet; the first "no" ends it. */
export interface NextSteps {
  /** Asks for a fee that has failed to load. */
  loadFee?: () => Promise<void>;
  /** What is wrong with the form, in the user's language. */
  findProblem: () => string | undefined;
  /** Asks what the user has to know first. */
  ask: () => Promise<boolean>;
  /** Takes a last look at the chain; what it rejects with is told. */
  prepare?: () => Promise<boolean>;
  /** Done when the sheet has closed. */
  sign?: () => Promise<unknown>;
  /** In place of `sign`, for a service that opens the sheet itself: done when it is open. */
  open?: () => Promise<unknown>;
}

interface Form {
  token: AssetTokenRecord;
  completion: ReturnType<typeof useSendCompletion>;
  /** Grows with every change by the user: what has been checked no longer holds then. */
  getEdition: () => number;
  refreshBalances: () => Promise<void>;
  /** What is wrong with the form, whatever its chain. */
  findCommonProblem: () => string | undefined;
}

/** How long a press waits for the balances; without an answer the known ones count. */
const BALANCES_LIMIT = 3000;

/** Leads from a press on Next to the signing sheet, one press at a time. */
export function useNextSteps({ token, completion, refreshBalances, getEdition, findCommonProblem }: Form) {
  const refuse = (message: string): false => {
    showAlert(null, message);
    track('transfer_send_next$error', { message, chainType: token.chainType, symbol: token.symbol });
    return false;
  };

  const isBusy = useRef(false);
  const [isPreparing, setIsPreparing] = useState(false);
  const next = async ({ loadFee, findProblem, ask, prepare, sign, open }: NextSteps) => {
    if (isBusy.current || !completion.isUnsent()) return;
    isBusy.current = true;
    try {
      Keyboard.dismiss();
      const checked = getEdition();
      const commonProblem = findCommonProblem();
      if (commonProblem) return void refuse(commonProblem);
      setIsPreparing(true);
      // Coins can have come or gone since the form was opened.
      await Promise.all([withTimeout(refreshBalances, BALANCES_LIMIT).catch(doNothing), loadFee?.()]);
      if (checked !== getEdition() || completion.isGone()) return;
      const problem = findCommonProblem() ?? findProblem();
      if (problem) return void refuse(problem);
      if (!(await ask())) return;
      if (prepare && !(await prepare())) return;
      if (checked !== getEdition() || completion.isGone()) return;
      sign?.().catch(({ message }: Error) => {
        // The request that is being signed already comes first.
        if (message !== ExceedLimitErrorMessage) showAlert(null, tt(message));
      });
      await open?.();
    } catch (error) {
      if (!completion.isGone()) showAlert(null, toFailureText(error));
    } finally {
      isBusy.current = false;
      setIsPreparing(false);
    }
  };

  return {
    next,
    /** Tells what is wrong with the form, as the checks of Next do. */
    refuse,
    /** The chain is being asked between Next and the signing sheet. */
    isPreparing,
  };
}
