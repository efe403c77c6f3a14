import { useState } from 'react';
import { Keyboard } from 'react-native';
import type { ChainType } from '@/base/chainTypes';
import { messageOf } from '@/base/text';
import { checkForm, formFail, formLoading, useLoadingForm } from '@/features/Common/form';
import { recordWallet } from '@/features/Wallet/recordWallet';
import { type TextKey, t, tt } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { firebaseMessage } from '@/services/push/push';
import type { NewWallet } from '@/store/wallets/walletActions';
import type { FormRules } from '@/ui/form/validate';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { showSuccess } from '@/ui/toast/successToast';
import { NO_ROOM } from './replaceWallet';

interface Options {
  /** The work takes its time before the import itself begins: the notice of it shows from the press on. */
  looksUpFirst?: boolean;
  /** Runs when the notice of the success has gone. */
  onDone: () => void;
  onFailed?: (message: string) => void;
}

export function openAssets(): void {
  NavigationService.popToTop();
  NavigationService.navigateWithoutThrottle({ screen: 'AssetsTab' });
}

/** What most imports do at their end; `type` is the key's kind as analytics names it. */
export function reportAndOpenAssets(
  chainType: ChainType,
  type: 'mnemonic' | 'privateKey' | 'keystore',
): Options {
  const report = (result: object) =>
    track('wallet_manage_import_wallet', { to_chainType: chainType, type, ...result });
  return {
    onDone: () => {
      report({ is_success: true });
      openAssets();
    },
    onFailed: (message) => report({ message, is_success: false }),
  };
}

/** The key store's text for a phrase with a word that no phrase has. */
const WRONG_WORD = 'invalid word in phrase';

const getTextKey = (error: unknown) => {
  const message = messageOf(error);
  return message === WRONG_WORD ? 'invalid_mnemonic' : message;
};

/** Runs one import at a time, from the press of the button to the end of the notice of its success. */
export function useImport({ looksUpFirst, onDone, onFailed }: Options) {
  const form = useLoadingForm();
  const { isOpen } = form.page;
  const [isFull, setIsFull] = useState(false);
  const showWork = () => formLoading(form, true, t('start_import'));

  /** `run` calls its argument when the import begins, and gives no wallet when the user has refused it. */
  const start = async (run: (onStart: () => void) => Promise<NewWallet | undefined>): Promise<void> => {
    if (form.isLoading) return;
    if (looksUpFirst) showWork();
    else form.setLoading(true);
    let hasStarted = false;
    try {
      const wallet = await run(() => {
        if (!isOpen()) throw new Error('user_canceled');
        hasStarted = true;
        showWork();
      });
      if (!wallet) {
        formLoading(form, false);
        return;
      }
      recordWallet(wallet, isOpen());
    } catch (error) {
      const message = getTextKey(error);
      if (message === NO_ROOM) {
        formLoading(form, false);
        setIsFull(true);
        return;
      }
      if (hasStarted || isOpen()) formFail(form, tt(message));
      if (hasStarted) onFailed?.(message);
      return;
    }
    showSuccess(t('import_wallet_success'), () => {
      form.setLoading(false);
      if (isOpen()) onDone();
    });
    void firebaseMessage.syncDevice();
  };

  /** Whether the import may start; shows the message of the first broken rule. */
  const check = <Values extends object>(rules: FormRules<Values, TextKey>, values: Values): boolean => {
    Keyboard.dismiss();
    return !form.isLoading && checkForm(form, rules, values);
  };

  return { start, check, isDisabled: form.isLoading || isFull };
}
