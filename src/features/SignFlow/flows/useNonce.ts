import { useEffect, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { is } from '@/base/is';
import { useLoader } from '@/features/Common/useLoader';
import { readNonce, takeNonce } from '@/features/Transfer/transactionData';
import { t } from '@/i18n/translate';
import { analytics } from '@/services/analytics/analytics';
import type { WalletRecord } from '@/store/models/types';
import { getNextContinuedNonce } from '@/store/transactions/nonce';
import { type Draft, isGiven } from './draft';
import { findBlockingTx } from './pendingTransactions';

/** Completes the nonce, and follows the transaction that waits in its way. `wallet`: none once it has signed. */
export function useNonce(draft: Draft, wallet: WalletRecord | undefined) {
  const { request, asked, network, sender, fields, change, close, refuse, tellNoAnswer } = draft;
  const { previewParams } = request;
  const { chainType } = request.signParams;
  const [round, setRound] = useState(0);

  // The request's own nonce is that of the sender which it names.
  const getOwnNonce = (address: string) =>
    isUpperCaseEqual(address, previewParams.from) ? asked?.nonce : undefined;
  const isOpen = asked !== undefined && !isGiven(getOwnNonce(sender));
  const isRepeatable = asked !== undefined && !previewParams.isSpeeding;
  useLoader(isOpen || isRepeatable ? `${sender} ${round}` : null, {
    load: () => readNonce(network, sender, asked ?? {}, isOpen),
    apply: (answer) => void takeNonce(answer, (nonce) => isOpen && change({ nonce }), close),
    fail: (error) => {
      if (error.message === 'transaction_was_already_imported') refuse(t(error.message), error);
      else if (isOpen) tellNoAnswer();
    },
  });

  const readAgain = useRef(() => {
    change({ nonce: undefined });
    setRound((current) => current + 1);
  }).current;

  const blockingTx = useSelector(() => wallet && findBlockingTx(wallet, network, fields));
  const lastBlock = useRef({ nonce: fields.nonce, isBlocked: false });
  useEffect(() => {
    const { nonce, isBlocked } = lastBlock.current;
    lastBlock.current = { nonce: fields.nonce, isBlocked: Boolean(blockingTx) };
    // The transaction in the way is in a block by now, and its nonce is taken.
    if (isOpen && isBlocked && !blockingTx && nonce === fields.nonce) readAgain();
  }, [blockingTx, fields.nonce, isOpen, readAgain]);

  return {
    getOwnNonce,
    blockingTx,

    /** Queues the transaction behind those that wait. */
    increaseNonce() {
      const { nonce, symbol } = fields;
      if (is.nil(nonce)) return;
      const { chainId } = network;
      change({ nonce: getNextContinuedNonce({ chainId, walletAddress: sender, chainType, nonce }) });
      analytics.track('transfer_send$increasenonce', { chainType, symbol });
    },

    /** The network has refused the nonce; one that the request names itself stays. */
    renewNonce() {
      if (isOpen) readAgain();
    },
  };
}
