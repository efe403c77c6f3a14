import { useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { messageOf } from '@/base/text';
import { useSendCompletion } from '@/features/Transfer/useSendCompletion';
import { tt } from '@/i18n/translate';
import { showAlert } from '@/ui/dialog/showAlert';
import { type EosTxPayload, handleTransaction } from '@/wallet/eos/transactions';
import type { EosHolder } from './useEosAccount';

interface Request {
  payload: EosTxPayload;
  previewType: string;
}

const NO_RECEIVER = { address: '', to: '' };

/** Brings a transaction of the account's resources to the signing sheet, and from there to the chain. */
export function useEosTransaction(holder: EosHolder) {
  const { handleSignComplete, isGone } = useSendCompletion(holder, () => NO_RECEIVER);
  const [isLoading, setIsLoading] = useState(false);
  const isBusy = useRef(false);

  /** `prepare` gives nothing when the user has to change something first. */
  const start = async (prepare: () => Promise<Request | undefined> | Request) => {
    if (isBusy.current) return;
    isBusy.current = true;
    setIsLoading(true);
    Keyboard.dismiss();
    try {
      const request = await prepare();
      if (!request || isGone()) return;
      const { payload, previewType } = request;
      const options = { previewType, onSignComplete: handleSignComplete, isWanted: () => !isGone() };
      await handleTransaction(payload, options, holder.network.chainId);
    } catch (error) {
      if (!isGone()) showAlert('', tt(messageOf(error)));
    } finally {
      isBusy.current = false;
      setIsLoading(false);
    }
  };
  return { start, isLoading };
}
