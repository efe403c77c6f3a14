/*
 * Takes a payment from a form through the confirmation sheet to its outcome. `show` opens the
 * sheet, the sheet's confirm handler enters `run`, and `run` either reports success or hands the
 * error to `tellFailure`. Refs carry the state between these steps: how far the payment has come,
 * whether the sheet is open and whether the form is gone. The set of busy accounts lives outside
 * the hook, so it also holds between two forms.
 */
import { useEffect, useRef } from 'react';
import { Keyboard } from 'react-native';
import { ErrorReporter } from '@/base/errorReporter';
import { messageOf } from '@/base/text';
import { getMatchdErrorMessage, UnknownOutcome } from '@/features/Zksync/failures';
import { SyncWalletWrapper } from '@/features/Zksync/SyncWalletWrapper';
import type { Authorization } from '@/features/Zksync/signing';
import { updateTokens } from '@/features/Zksync/updateTokens';
import { openHistory } from '@/features/Zksync/zksyncRoutes';
import { t, tt } from '@/i18n/translate';
import { addBackListener } from '@/platform/backButton';
import { featureToggleState } from '@/store/localData/configStates';
import type { ZksyncToken } from '@/store/localData/featureRecords';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { showAlert } from '@/ui/dialog/showAlert';
import { withModalName } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { showSuccess } from '@/ui/toast/successToast';
import { Toast } from '@/ui/toast/Toast';
import type { ZksyncPreview } from './ZksyncPreviewModal';

interface Payment {
  preview: Pick<ZksyncPreview, 'facts' | 'orderInfo' | 'hintText'>;
  /** Pays exactly what the sheet shows. */
  pay: (account: SyncWalletWrapper) => Promise<void>;
  /** Told once for each try; the message is that of a failure. */
  report: (failure?: string) => void;
  /** Asks for the fee anew when the sheet's was outdated. */
  renewFee?: () => void;
}

const SHEET = 'ZksyncPreviewModal';
const DEPOSIT_HEIGHT = 590;
/** Another try needs a new sheet, with another fee or nonce. */
const OUTDATED = ['zksync_tx_fee_too_low', 'nonce_too_low'];

/** Each account signs for one payment at a time. */
const busyAccounts = new Set<SyncWalletWrapper>();

/** Shows a form's payment in the sheet and makes it once. */
export function useZksyncPayment(wallet: WalletRecord, token: ZksyncToken, network: NetworkRecord) {
  // Goes from 'open' to 'running' and ends in 'done', or returns to 'open' when the user may try
  // again.
  const status = useRef<'open' | 'running' | 'done'>('open');
  const isSheetOpen = useRef(false);
  const isGone = useRef(false);
  useEffect(() => {
    // Set on every mount, since React may run the cleanup and then the effect again on the same
    // refs, as StrictMode does in development.
    isGone.current = false;
    return () => {
      isGone.current = true;
    };
  }, []);

  const hideSheet = () => {
    // Pops only while the sheet is the current screen; otherwise `pop` would take away whatever
    // lies on top of it or came after it.
    if (isSheetOpen.current && NavigationService.getCurrentScreenName() === SHEET) NavigationService.pop();
  };

  const leave = () => {
    if (isGone.current) return;
    hideSheet();
    NavigationService.popToTop();
    openHistory(token, wallet);
  };

  async function tellFailure(error: unknown, { report, renewFee }: Payment): Promise<void> {
    await Toast.hide();
    // The payment may have gone through, so the user is led to the history instead of being told
    // that it failed.
    if (error instanceof UnknownOutcome) {
      ErrorReporter.captureException(error.reason);
      leave();
      return;
    }
    if (messageOf(error) === 'user_canceled') return;
    const message = getMatchdErrorMessage(error);
    report(message);
    // With other failures the sheet stays, and since the status is 'open' again the same sheet can
    // be confirmed once more.
    if (!OUTDATED.includes(message)) return showAlert(null, tt(message));
    const renew = () => {
      hideSheet();
      renewFee?.();
    };
    showAlert(null, tt(message), [{ text: 'OK', onPress: renew }]);
  }

  async function run(payment: Payment, authorization: Authorization): Promise<void> {
    if (status.current !== 'open') return;
    // Set before the first `await`, so a second confirmation during the lookup of the account ends
    // at the check above.
    status.current = 'running';
    const account = await SyncWalletWrapper.at(wallet.address, network);
    if (busyAccounts.has(account)) {
      status.current = 'open';
      return showAlert(null, t('wallet_is_in_another_signing'));
    }
    // No `await` lies between the check and this line, so two runs can't both find the account
    // free.
    busyAccounts.add(account);
    account.setSafetyCache(authorization);
    Toast.loading(t('signing'));
    const releaseBack = addBackListener(() => true);
    try {
      await payment.pay(account);
      status.current = 'done';
      payment.report();
      hideSheet();
      showSuccess(t('tx_send_success'), leave);
    } catch (error) {
      // An unknown outcome counts as done: reopening it could pay twice. The status is set before
      // `tellFailure`, which waits for the toast.
      status.current = error instanceof UnknownOutcome ? 'done' : 'open';
      await tellFailure(error, payment);
    } finally {
      // Reached after success and after `tellFailure` alike, so the authorisation doesn't outlive
      // the try and the account can sign for the next payment.
      account.cleanSafetyCache();
      busyAccounts.delete(account);
      releaseBack();
      void updateTokens(wallet.address, network);
    }
  }

  return {
    show(payment: Payment): void {
      if (isGone.current || status.current !== 'open') return;
      Keyboard.dismiss();
      // Only an explicit false turns payments off; a toggle without a value leaves them on.
      if (featureToggleState.get().zksync === false) {
        showAlert(null, t('zksync_unavailable'));
        return;
      }
      isSheetOpen.current = true;
      const preview: ZksyncPreview = {
        ...payment.preview,
        wallet,
        handleConfirm: (authorization) => run(payment, authorization),
        handleCancel: hideSheet,
        handleError: (error) => showAlert(null, tt(messageOf(error))),
        handleClosed: () => {
          isSheetOpen.current = false;
        },
      };
      // The contract of a deposit takes a row more.
      const place = payment.preview.facts.deeds.length > 1 ? { overrideModalHeight: DEPOSIT_HEIGHT } : {};
      NavigationService.navigateWithoutThrottle(withModalName(SHEET, { ...preview, ...place }));
    },
  };
}
