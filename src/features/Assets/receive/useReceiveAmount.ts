/*
 * Holds the payment that the receive code asks for and runs the dialogs that set it. Both handlers
 * lead to `askForAmount`, one with the given token, the other with the token picked in the
 * selector; it opens a prompt whose text goes to `confirm`. Only a valid amount replaces the state
 * there, so a wrong entry leaves the previous payment in place.
 */
import { useEffect, useRef, useState } from 'react';
import { showTokenSelector } from '@/features/sheets/tokenSelector/TokenSelectorModal';
import { t } from '@/i18n/translate';
import type { EventParams } from '@/services/analytics/analytics';
import { selectCurrencyWithUnit } from '@/store/deviceSelectors';
import type { AssetTokenRecord, NetworkRecord } from '@/store/models/types';
import { selectSortedAssetTokensByWallet } from '@/store/tokens/tokenSelectors';
import { Toast } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { showPrompt } from '@/ui/dialog/showPrompt';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color } from '@/ui/style';
import { readReceiveAmount } from './receiveCode';

const PROMPT_DELAY = 300;
const TOKEN_SHEET = 'TokenSelectorModal';

/** What the code asks to be paid. */
export interface AskedPayment {
  /**
   * The fields bear the names that `getReceiveCode` expects, because the page spreads this object
   * into its request.
   */
  receivedToken: AssetTokenRecord;
  /** In whole units, in plain digits. */
  amount: string;
}

interface Options {
  walletId: string;
  network: NetworkRecord;
  /** The token that an amount is asked in; without it the user picks one. */
  token?: AssetTokenRecord;
  report: (event: string, params?: EventParams) => void;
}

/** The amount that the code asks for. A picked token counts only together with a valid amount of it. */
export function useReceiveAmount({ walletId, network, token, report }: Options) {
  const [payment, setPayment] = useState<AskedPayment>();
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Leaving the page during the delay cancels the prompt, which would otherwise open over another
  // screen.
  useEffect(() => () => clearTimeout(timer.current), []);

  const confirm = (picked: AssetTokenRecord, text: string) => {
    const { decimal, symbol } = picked;
    const answer = readReceiveAmount(text, decimal);
    const reportAnswer = (is_success: boolean, message: string) =>
      report('transfer_receive_setting_confirm', { amount: text, symbol, is_success, message });

    if ('fault' in answer) {
      const message = t(answer.fault, { max: decimal, amount: text.trim() });
      reportAnswer(false, message);
      showAlert(null, message);
      return;
    }
    setPayment({ receivedToken: picked, amount: answer.amount });
    // The selector is opened with `autoClose: false` and can still be on top after the prompt. The
    // name is checked first because `handleAmountChange` opens no selector, and a pop would then
    // close the receive page itself.
    if (NavigationService.getCurrentScreenName() === TOKEN_SHEET) NavigationService.pop();
    Toast.info(t('qrcode_updated_to_receive_$symbol', { symbol }));
    reportAnswer(true, '1');
  };

  const askForAmount = (picked: AssetTokenRecord) => {
    // A second pick within the delay replaces the first, so one prompt opens, for the latest
    // token.
    clearTimeout(timer.current);
    timer.current = setTimeout(() => {
      showPrompt({
        title: t('set_receive_amount'),
        message: '',
        placeholder: t('input_receive_amount'),
        // The plain number pad of some languages has no decimal point.
        keyboardType: 'numbers-and-punctuation',
        onConfirm: (text) => confirm(picked, text),
      });
    }, PROMPT_DELAY);
  };

  return {
    payment,
    // Does nothing without a token; the page then offers `handleReceivedTokenChange` instead.
    handleAmountChange: () => token && askForAmount(token),
    handleReceivedTokenChange: () => {
      report('transfer_receive_more_setting');
      showTokenSelector({
        autoClose: false,
        currencySymbol: selectCurrencyWithUnit().symbol,
        tokens: selectSortedAssetTokensByWallet(walletId, network),
        title: 'select_token',
        subTitle: `${network.chainName} Network`,
        subTitleColor: color.t13,
        onSelected: askForAmount,
      });
    },
  };
}
