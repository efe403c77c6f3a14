import { useEffect, useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { isEthereum } from '@/base/chainTypes';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { NetworkRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { isSameChain } from '@/store/wallets/walletNetwork';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { usePage } from '@/ui/navigation/usePage';
import { useScreenHandlers } from '@/ui/navigation/withScreenComponent';
import { findEthereumNetwork } from '@/wallet/signRequest/requestNetwork';
import type { TransferPayParams } from '@/wallet/transfer/transfer';
import { isAmbiguous, readTyped, withDecimalPoint } from './inputs/decimalKeyboard';
import type { AmountFieldHandle } from './inputs/NewFormAmount';
import { useFormToken } from './useFormToken';
import { useLatestState } from './useLatestState';
import { useNextSteps } from './useNextSteps';
import { usePickedReceiver } from './usePickedReceiver';
import { useSendCompletion } from './useSendCompletion';

/** The properties of every transfer form. */
export interface TransferFormProps {
  payParams: TransferPayParams;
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

const FOCUS_DELAY = 600;

/** The network that the request names, else the one that the wallet stands on. */
export function findNetwork({ selectedWallet, chainId }: TransferPayParams): NetworkRecord {
  const isNamed = isEthereum(selectedWallet.chainType) && chainId !== undefined;
  return (isNamed && findEthereumNetwork(chainId)) || selectNetworkByWallet(selectedWallet);
}

/**
 * What the transfer forms of all chains share: the fields, the scanner, the address book, the way to the
 * signing sheet and what follows the signature. The form belongs to one network for as long as it lives.
 */
export function useTransferForm(
  payParams: TransferPayParams,
  given: Partial<TransferFields> = {},
  { countsUnits = false } = {},
) {
  const { selectedWallet: wallet, selectedAssetToken: givenToken } = payParams;
  const [network] = useState(() => findNetwork(payParams));
  const { isUnitDisputed, refreshBalances, ...tokens } = useFormToken(givenToken, wallet, network);
  const { token } = tokens;
  const [isFocused, setIsFocused] = useState(true);

  const { state, now, change } = useLatestState<TransferFields>(() => ({
    address: payParams.to ?? '',
    to: '',
    receiverEditable: !payParams.to,
    amount: payParams.amount ?? '',
    fillTotalMode: false,
    amountInputFocused: false,
    memo: payParams.memo ?? '',
    data: '',
    ...given,
  }));
  /** Counts what the user changes: what has been checked no longer holds then. */
  const edition = useRef(0);
  const edit = (changes: Partial<TransferFields>) => {
    edition.current += 1;
    change(changes);
  };
  /** A memo that came with a receiver is meant for nobody else. */
  const receivedMemo = useRef(payParams.memo ?? '');
  const setReceiver = (address: string, others?: Partial<TransferFields>) => {
    const memo = now().memo === receivedMemo.current ? '' : now().memo;
    const isOther = address !== now().address;
    edit({ ...(isOther && { address, to: '', addressCategory: undefined, memo }), ...others });
    if (others?.memo) receivedMemo.current = others.memo;
  };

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

  const { toScannerScreen, handleContactCallback } = usePickedReceiver({
    wallet,
    token,
    network,
    countsUnits,
    setReceiver,
  });
  useScreenHandlers({
    toScannerScreen,
    onDidFocus: () => setIsFocused(true),
    onDidBlur: () => {
      setIsFocused(false);
      blurFormAmount();
    },
  });

  const completion = useSendCompletion({ wallet, token, network }, now);
  const page = usePage();

  const findNetworkProblem = () => {
    const current = selectNetworkByWallet(selectWalletById(wallet.id) ?? wallet);
    const isMeant = isSameChain(payParams.chainId ?? network.chainId, current.chainId);
    return isMeant && isSameChain(network.chainId, current.chainId) ? undefined : t('network_not_match');
  };

  const findUnitProblem = () => (isUnitDisputed ? t('invalid_decimal') : undefined);

  const findCommaProblem = () =>
    isAmbiguous(now().amount) ? t('ambiguous_$amount', { amount: now().amount }) : undefined;

  const { next, refuse, isPreparing } = useNextSteps({
    token,
    completion,
    refreshBalances,
    getEdition: () => edition.current,
    findCommonProblem: () => findNetworkProblem() ?? findUnitProblem() ?? findCommaProblem(),
  });

  return {
    wallet,
    ...tokens,
    network,
    page,
    isFocused,

    fields: state,
    now,
    /** For what follows from the fields; a change by the user is an edit. */
    change,
    edit,

    refreshBalances,
    next,
    refuse,
    isPreparing,
    handleSignComplete: completion.handleSignComplete,

    receiverProps: {
      chainType: wallet.chainType,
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
      onChangeText: (entered: string) => {
        // Amounts are written in digits, never as "1e9".
        if (/e/i.test(entered)) return;
        const text = readTyped(entered);
        const amount = withDecimalPoint(text);
        setTyped({ text, amount });
        edit({ amount, fillTotalMode: false });
      },
      onFocus: () => change({ amountInputFocused: true }),
      onBlur: () => change({ amountInputFocused: false }),
    },
    memoProps: {
      value: state.memo,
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
