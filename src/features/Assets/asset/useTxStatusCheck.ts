/*
 * Polls updateTxStatus for one payment while it is open, until an answer of true, a final status
 * or unmounting ends the loop. Within a loop the rounds don't overlap, since each sets the timer
 * for the next only after its own request has ended.
 */
import { useEffect, useRef, useState } from 'react';
import { isBitcoinLike } from '@/base/chainTypes';
import { isNotConfirmed } from '@/store/transactions/statuses';
import type { Tx } from '@/store/transactions/txRecord';
import { updateTxStatus } from '@/wallet/transactions/history';

const BITCOIN_PAUSE = 60_000;

interface Options {
  /** In milliseconds, between two looks; it grows by half with each failure. */
  pause: number;
  isFollowed?: boolean;
}

/** Asks the chain how an open payment stands until it is final. Answers the confirmations told so far. */
export function useTxStatusCheck(tx: Tx, latestBlock: number | undefined, options: Options): number {
  const [confirmations, setConfirmations] = useState(0);
  const latest = useRef({ tx, latestBlock });
  // Lets the running loop read the newest record and height without being restarted by each
  // render.
  latest.current = { tx, latestBlock };
  const { pause: firstPause, isFollowed = true } = options;
  const isOpen = isFollowed && isNotConfirmed(tx.status);

  useEffect(() => {
    if (!isOpen) return;
    let pause = firstPause;
    let isGone = false;
    let timer: ReturnType<typeof setTimeout>;
    const check = async () => {
      const { tx: record, latestBlock: height } = latest.current;
      try {
        const answer = await updateTxStatus(record, height);
        if (isGone || answer === true) return;
        if (typeof answer === 'number') setConfirmations(answer);
      } catch {
        // From 4000, three failures lead to 13500; a later success doesn't shorten the pause
        // again. Bitcoin-like chains keep their fixed pause.
        pause *= 1.5;
      }
      if (!isGone)
        timer = setTimeout(() => void check(), isBitcoinLike(record.chainType) ? BITCOIN_PAUSE : pause);
    };
    void check();
    return () => {
      isGone = true;
      clearTimeout(timer);
    };
  }, [isOpen, firstPause]);

  return confirmations;
}
