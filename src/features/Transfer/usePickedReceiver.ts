import { useRef } from 'react';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { AssetTokenRecord, ContactRecord, NetworkRecord, WalletRecord } from '@/store/models/types';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { toScanner } from '@/ui/navigation/toScanner';
import { readScannedPayment } from './scannedPayment';

const CONTACT_PAUSE = 500;

interface Form {
  wallet: WalletRecord;
  token: AssetTokenRecord;
  network: NetworkRecord;
  countsUnits: boolean;
  setReceiver: (
    address: string,
    others?: { receiverEditable?: boolean; amount?: string; fillTotalMode?: boolean; memo?: string },
  ) => void;
}

/** Takes the receiver from the scanner or the address book. */
export function usePickedReceiver({ wallet, token, network, countsUnits, setReceiver }: Form) {
  const { chainType } = wallet;

  const handleScanCallback = (text: string) => {
    const { receiver, amount, memo } = readScannedPayment(text, { wallet, token, network, countsUnits });
    setReceiver(receiver, {
      receiverEditable: false,
      ...(amount && { amount, fillTotalMode: false }),
      ...(memo && { memo }),
    });
    NavigationService.pop();
  };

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

  return {
    handleContactCallback,
    toScannerScreen: () =>
      toScanner({
        type: 'callback',
        from: 'Transfer',
        selectedWallet: wallet,
        scanCallback: handleScanCallback,
      }),
  };
}
