import { useEffect, useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { useSelector } from 'react-redux';
import { isEthereum } from '@/base/chainTypes';
import { toFailureText } from '@/chains/failures/failureText';
import { t, tt } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { AssetTokenRecord, ContactRecord, NetworkRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import type { RootState } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { useNativeToken } from '@/store/storeHooks';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { isSameChain } from '@/store/wallets/walletNetwork';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { toScanner } from '@/ui/navigation/toScanner';
import { useScreenHandlers } from '@/ui/navigation/withScreenComponent';
import { findEthereumNetwork } from '@/wallet/signRequest/requestNetwork';
import { ExceedLimitErrorMessage } from '@/wallet/signRequest/TransactionQueueService';
import { updateBatchAssetTokenBalanceChunk } from '@/wallet/tokens/tokenActions';
import type { TransferPayParams, TransferRequest } from '@/wallet/transfer/transfer';
import { isAmbiguous, withDecimalPoint } from './inputs/decimalKeyboard';
import type { AmountFieldHandle } from './inputs/NewFormAmount';
import { readScannedPayment } from './scannedPayment';
import { useLatestState } from './useLatestState';
import { useSendCompletion } from './useSendCompletion';

type PayParams = TransferPayParams & Pick<TransferRequest, 'chainType' | 'chainId' | 'to' | 'amount'>;

/** The properties of every transfer form. */
export interface TransferFormProps {
  payParams: PayParams;
  /** Data that a Bitcoin transaction carries, in hexadecimal. */
  opReturn?: string;
}

export interface TransferFields {
  /** The receiver as typed: an address or a name. */
  address: string;
  /** Where the money goes; empty until the receiver has been checked. */
  to: string;
  /** How risky the receiver is. */
  addressCategory?: string;
  receiverEditable: boolean;
  /** In whole units, with a point before the decimals. */
  amount: string;
  /** The amount is the whole balance and follows it. */
  fillTotalMode: boolean;
  amountInputFocused: boolean;
  memo: string;
  /** What the chain's advanced settings attach. */
  data: string;
}

/** What happens between a press on Next and the signing sheet; the first "no" ends it. */
export interface NextSteps {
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

const FOCUS_DELAY = 600;
const CONTACT_PAUSE = 500;

/** The network that the request names, else the one that the wallet stands on. */
export function findNetwork({ selectedWallet, chainId }: PayParams): NetworkRecord {
  const isNamed = isEthereum(selectedWallet.chainType) && chainId !== undefined;
  return (isNamed && findEthereumNetwork(chainId)) || selectNetworkByWallet(selectedWallet);
}

/**
 * What the transfer forms of all chains share: the fields, the scanner, the address book, the way to the
 * signing sheet and what follows the signature. The form belongs to one network for as long as it lives.
 */
export function useTransferForm(
  payParams: PayParams,
  given: Partial<TransferFields> = {},
  { countsUnits = false } = {},
) {
  const { selectedWallet: wallet, selectedAssetToken: givenToken } = payParams;
  const { chainType } = wallet;
  const [network] = useState(() => findNetwork(payParams));
  // What is typed, shown and signed are amounts in the same unit, whatever the store learns meanwhile.
  const [decimal] = useState(() => (selectAssetTokenById(givenToken.id) ?? givenToken).decimal);
  const withDecimal = (found: AssetTokenRecord | null): AssetTokenRecord => {
    const current = found ?? givenToken;
    return current.decimal === decimal ? current : { ...current, decimal };
  };
  const token = withDecimal(useSelector((state: RootState) => selectAssetTokenById(state, givenToken.id)));
  const mainToken = useNativeToken(wallet, network) ?? undefined;
  const [isFocused, setIsFocused] = useState(true);

  const { state, now, change } = useLatestState<TransferFields>(() => ({
    address: payParams.to ?? '',
    to: '',
    receiverEditable: !payParams.to,
    amount: payParams.amount ?? '',
    fillTotalMode: false,
    amountInputFocused: false,
    memo: '',
    data: '',
    ...given,
  }));
  /** Counts what the user changes: what has been checked no longer holds then. */
  const edition = useRef(0);
  const edit = (changes: Partial<TransferFields>) => {
    edition.current += 1;
    change(changes);
  };
  const setReceiver = (address: string, others?: Partial<TransferFields>) =>
    edit({ ...(address !== now().address && { address, to: '', addressCategory: undefined }), ...others });

  /** What the user has typed stays in the field as long as it is the amount. */
  const [typed, setTyped] = useState({ text: '', amount: '' });

  const amountField = useRef<AmountFieldHandle>(null);
  const focusTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const blurFormAmount = () => amountField.current?.blur();
  useEffect(() => {
    const listener = Keyboard.addListener('keyboardDidHide', () => amountField.current?.blur());
    return () => {
      listener.remove();
      clearTimeout(focusTimer.current);
    };
  }, []);

  const getToken = () => withDecimal(selectAssetTokenById(givenToken.id));
  const refreshBalances = async () => {
    const tokens = mainToken && mainToken.id !== token.id ? [token, mainToken] : [token];
    await dispatch(updateBatchAssetTokenBalanceChunk(tokens));
  };
  const refreshFirst = useRef(refreshBalances);
  useEffect(() => void refreshFirst.current().catch(() => {}), []);

  const handleScanCallback = (text: string) => {
    const { receiver, amount } = readScannedPayment(text, { wallet, token, network, countsUnits });
    setReceiver(receiver, { receiverEditable: false, ...(amount && { amount, fillTotalMode: false }) });
    NavigationService.pop();
  };
  const toScannerScreen = () =>
    toScanner({
      type: 'callback',
      from: 'Transfer',
      selectedWallet: wallet,
      scanCallback: handleScanCallback,
    });

  const lastContact = useRef(Number.NEGATIVE_INFINITY);
  const handleContactCallback = (contact?: ContactRecord) => {
    const isRepeated = performance.now() - lastContact.current < CONTACT_PAUSE;
    lastContact.current = performance.now();
    if (isRepeated) return;
    if (contact?.chainType !== chainType) return showAlert('', t('invalid_contact_address'));
    setReceiver(contact.address);
    track('transfer_send$addressbook', { chainType });
    NavigationService.pop();
  };

  useScreenHandlers({
    toScannerScreen,
    onDidFocus: () => setIsFocused(true),
    onDidBlur: () => {
      setIsFocused(false);
      blurFormAmount();
    },
  });

  const completion = useSendCompletion({ wallet, token, network }, now);

  const findNetworkProblem = () => {
    const current = selectNetworkByWallet(selectWalletById(wallet.id) ?? wallet);
    const isMeant = isSameChain(payParams.chainId ?? network.chainId, current.chainId);
    return isMeant && isSameChain(network.chainId, current.chainId) ? undefined : t('network_not_match');
  };

  const findCommaProblem = () =>
    isAmbiguous(now().amount) ? t('ambiguous_$amount', { amount: now().amount }) : undefined;

  const refuse = (message: string): false => {
    showAlert(null, message);
    track('transfer_send_next$error', { message, chainType, symbol: token.symbol });
    return false;
  };

  const isBusy = useRef(false);
  const [isPreparing, setIsPreparing] = useState(false);
  const next = async ({ findProblem, ask, prepare, sign, open }: NextSteps) => {
    if (isBusy.current || !completion.isUnsent()) return;
    isBusy.current = true;
    try {
      Keyboard.dismiss();
      const checked = edition.current;
      const problem = findNetworkProblem() ?? findCommaProblem() ?? findProblem();
      if (problem) return void refuse(problem);
      setIsPreparing(true);
      if (!(await ask())) return;
      if (prepare && !(await prepare())) return;
      if (checked !== edition.current || completion.isGone()) return;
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
    wallet,
    /** As the store holds it now. */
    token,
    getToken,
    /** The coin that fees are paid in. */
    mainToken,
    network,
    isFocused,

    fields: state,
    now,
    /** For what follows from the fields; a change by the user is an edit. */
    change,
    edit,

    refreshBalances,
    next,
    /** Tells what is wrong with the form, as the checks of Next do. */
    refuse,
    /** The chain is being asked between Next and the signing sheet. */
    isPreparing,
    handleSignComplete: completion.handleSignComplete,

    receiverProps: {
      chainType,
      chainId: network.chainId,
      network,
      address: state.address,
      editable: state.receiverEditable,
      onChangeText: (address: string) => setReceiver(address),
      // An answer about a receiver that has been replaced meanwhile is none.
      onMappingCategory: (addressCategory?: string) => {
        if (state.address === now().address) change({ addressCategory });
      },
      handleAddressChange: (to: string) => {
        if (state.address === now().address) change({ to });
      },
      handleContactCallback,
      onSubmitEditing: () => {
        clearTimeout(focusTimer.current);
        focusTimer.current = setTimeout(() => amountField.current?.focus(), FOCUS_DELAY);
      },
    },
    amountProps: {
      ref: amountField,
      selectedAssetToken: token,
      amount: typed.amount === state.amount ? typed.text : state.amount,
      onChangeText: (text: string) => {
        // Amounts are written in digits, never as "1e9".
        if (/e/i.test(text)) return;
        const amount = withDecimalPoint(text);
        setTyped({ text, amount });
        edit({ amount, fillTotalMode: false });
      },
      onFocus: () => change({ amountInputFocused: true }),
      onBlur: () => change({ amountInputFocused: false }),
    },
    memoProps: {
      onChangeText: (memo: string) => edit({ memo }),
    },
    dismissKeyboard: () => {
      Keyboard.dismiss();
      change({ amountInputFocused: false });
    },
  };
}

export type TransferForm = ReturnType<typeof useTransferForm>;

/**
 * Sends all: while the form is in that mode its amount is what `estimateTotal` gives, whatever balance and fee
 * become.
 */
export function useFillTotal(form: TransferForm, estimateTotal: () => string) {
  const { now, change, edit, token } = form;
  const refill = () => {
    if (!now().fillTotalMode) return;
    const amount = estimateTotal();
    if (amount !== now().amount) change({ amount });
  };
  useEffect(refill);
  return {
    refill,
    onFill: () => {
      track('transfer_send_all$balance', { chainType: token.chainType, symbol: token.symbol });
      edit({ fillTotalMode: true });
      refill();
    },
  };
}
