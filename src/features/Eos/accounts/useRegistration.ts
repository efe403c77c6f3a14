/*
 * Leads the user through paying for a new EOS account with an Ethereum wallet. The terms are
 * loaded for one payer's address and kept in state, where the sheet, the wallet switcher and the
 * payment all read them. A shared busy flag keeps switching and paying from overlapping. The name
 * has to be handed to open first, because the payment later takes it from there. A payment that
 * succeeds is stored as a pending account, and the status page follows if this page is still open.
 */
import { useEffect, useRef, useState } from 'react';
import { chainTypes, isEthereum } from '@/base/chainTypes';
import { messageOf } from '@/base/text';
import { showWalletSwitcher } from '@/features/sheets/walletSelector/walletSwitcher';
import { t, tt } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { EosCreation } from '@/services/api/eos';
import { delay } from '@/services/tasks/tasks';
import type { WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { getTimestamp } from '@/store/serverTime';
import type { CreatingEosAccount } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { DerivedMode, getEosPublicKey } from '@/store/wallets/sources';
import { addEosPendingAccountCreatingName } from '@/store/wallets/walletActions';
import {
  selectCurrentWallet,
  selectIdentityWallets,
  selectWalletsByAddress,
} from '@/store/wallets/walletSelectors';
import { Toast } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { usePage } from '@/ui/navigation/usePage';
import { SHEET_DURATION } from './PaymentModal';
import { getEOSCreation, pay as payForAccount } from './registration';

/** A registration that has been paid. */
export type Creation = CreatingEosAccount & { payment?: string };

/** The key that a new account of the wallet belongs to. */
export const getOwnerKey = (wallet: Pick<WalletRecord, 'publicKeys'>): string =>
  getEosPublicKey(wallet, 'owner', DerivedMode.PATH_DIRECTLY) ?? '';

const EVENT = 'eos_register_new_wallet$click';
/** The signing sheet opens when the payment sheet has gone. */
const PAUSE = 500;

/**
 * The current wallet wins if it is an Ethereum one, otherwise the first such wallet of the
 * identity pays. With neither, the result is undefined and no terms are requested.
 */
function findPayer(): WalletRecord | undefined {
  const current = selectCurrentWallet();
  if (isEthereum(current.chainType)) return current;
  return selectIdentityWallets().find(({ chainType }) => isEthereum(chainType));
}

/** Has keys, but no account yet. */
export type KeyPair = Partial<WalletRecord> & Pick<WalletRecord, 'chainType'>;

interface Options {
  wallet: KeyPair;
  /** Opens the page that follows the registration. */
  showStatus: (creation: Creation) => void;
}

/** The payment for an account: its terms, who pays, and the way to the signature. */
export function useRegistration({ wallet, showStatus }: Options) {
  const [ethCreation, setEthCreation] = useState<EosCreation>();
  const [paymentVisible, setPaymentVisible] = useState(false);
  const [isPaying, setIsPaying] = useState(false);
  // A ref changes at once, while isPaying changes only with the next render, so a quick second
  // press is stopped here. Set both through setBusy to keep them equal.
  const isBusy = useRef(false);
  const page = usePage();
  /** The name that was checked when the sheet opened. */
  const accountName = useRef('');
  // Number of the newest request for terms. An answer that arrives after a later request has
  // started is dropped, so the terms of a former payer can't replace those of the present one.
  const requests = useRef(0);

  const setBusy = (busy: boolean) => {
    isBusy.current = busy;
    setIsPaying(busy);
  };

  const loadTerms = async (address: string, fallback?: EosCreation) => {
    requests.current += 1;
    const request = requests.current;
    const creation = (await getEOSCreation({ address })) ?? fallback;
    if (request === requests.current) setEthCreation(creation);
  };

  const fetchCreations = async () => {
    // The address of the loaded terms comes first, so a payer picked in the switcher stays chosen
    // when the sheet is opened again.
    const address = ethCreation?.address ?? findPayer()?.address;
    if (address) await loadTerms(address);
  };
  // Holds the function of the first render, so the effect needs no dependencies and loads the
  // terms once on mount.
  const firstFetch = useRef(fetchCreations);
  useEffect(() => void firstFetch.current(), []);

  const open = async (name: string) => {
    accountName.current = name;
    // Nobody pays the price of another day.
    await fetchCreations();
    setPaymentVisible(true);
  };

  const switchETHWallet = async () => {
    if (isBusy.current) return;
    setBusy(true);
    setPaymentVisible(false);
    await delay(SHEET_DURATION);
    if (!page.isOpen()) return;
    const showAgain = () => {
      setBusy(false);
      setPaymentVisible(true);
    };
    void showWalletSwitcher({
      chainType: chainTypes.ETHEREUM,
      isHalfModal: true,
      // The former terms under the new address are the fallback. If A's terms are loaded and B is
      // picked but nothing comes back for B, A's terms remain with B as the payer.
      beforeSwitch: ({ address }) => loadTerms(address, ethCreation && { ...ethCreation, address }),
      afterSwitch: showAgain,
      onCancelSwitch: showAgain,
    });
  };

  const pay = async (payment: 'eth') => {
    const publicKey = getOwnerKey(wallet);
    if (!publicKey) return showAlert('', t('public_keys_incomplete'));
    // The payer is looked up by the address in the terms, so the chain id below belongs to the
    // same wallet that the terms name. If that wallet is no longer in the store, nothing is paid.
    const [payer] = ethCreation ? selectWalletsByAddress(ethCreation.address) : [];
    if (!ethCreation || !payer) return;
    // Read before the wait, so the name that is paid for is also the one recorded in onSuccess.
    const name = accountName.current;
    await payForAccount({
      creation: ethCreation,
      accountName: name,
      publicKey,
      chainId: selectNetworkByWallet(payer).chainId,
      isWanted: page.isOpen,
      onError(error) {
        const message = messageOf(error);
        track(EVENT, { message, paytype: payment });
        Toast.info(message ? tt(message) : t('unknown_error'));
      },
      onSuccess(sent) {
        const { fileId = '' } = wallet;
        // Stored whether or not the page is still open, since the payment has been sent by now;
        // only the move to the status page depends on the page.
        dispatch(addEosPendingAccountCreatingName(name, fileId, { payment, ...sent }));
        if (page.isOpen())
          showStatus({ accountName: name, fileId, payment, ...sent, timestamp: getTimestamp() });
      },
    });
  };

  const onPay = async (payment: 'eth') => {
    if (isBusy.current) return;
    setBusy(true);
    setPaymentVisible(false);
    await delay(SHEET_DURATION + PAUSE);
    if (page.isOpen()) await pay(payment);
    setBusy(false);
  };

  return {
    open,
    isPaying,
    sheet: {
      visible: paymentVisible,
      ethCreation,
      isLoading: isPaying,
      switchETHWallet: () => void switchETHWallet(),
      pay: (payment: 'eth') => void onPay(payment),
      onClose: () => setPaymentVisible(false),
    },
  };
}

/** To where the registration was begun, which lies the given number of screens below. */
export function leaveRegistration(
  from: 'WalletsManage' | undefined,
  { address }: KeyPair,
  screens: number,
): void {
  // With a named origin the stack is first cleared down to its root, so the number of screens
  // matters only in the other case.
  if (from) {
    NavigationService.popToTop();
    NavigationService.navigateWithoutThrottle({ screen: from, passProps: { address } });
  } else NavigationService.pop(screens);
}
