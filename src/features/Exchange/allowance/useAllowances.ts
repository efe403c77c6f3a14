import { useEffect, useRef, useState } from 'react';
import { captureQuandrelException } from '@/base/errorReporter';
import { QUANDREL_PROTOCOL } from '@/features/Exchange/rules/orderMath';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import {
  type AllowanceAndPending,
  type AllowanceToken,
  getAllAllowanceAndPendingsByTokensAsync,
  isHeld,
} from './readAllowance';

/** In milliseconds, from the end of one reading to the next. */
const PAUSE = 5000;

export interface Allowances {
  /** By contract address; nothing before the first reading, nor for tokens that give no answer. */
  states?: Record<string, AllowanceAndPending | undefined>;
  hasFailed: boolean;
  isPulling: boolean;
  pull: () => void;
  /** Shows a change as soon as it has been broadcast. */
  setPending: (token: AllowanceToken, hash: string) => void;
}

/**
 * Reads the wallet's allowances of all tokens, and every few seconds those of the tokens that it holds or that change.
 */
export function useAllowances(
  tokens: AllowanceToken[],
  currentWallet: WalletRecord,
  currentNetwork: NetworkRecord,
): Allowances {
  const [states, setStates] = useState<Allowances['states']>();
  const [hasFailed, setHasFailed] = useState(false);
  const [isPulling, setIsPulling] = useState(false);
  const changes = useRef(0);
  const refresh = useRef((_isPull: boolean) => {});
  const latest = useRef({ currentWallet, currentNetwork, states });
  latest.current = { currentWallet, currentNetwork, states };

  useEffect(() => {
    let isCurrent = true;
    let isBusy = false;
    let hasRead = false;
    let timer: ReturnType<typeof setTimeout> | undefined;

    const read = async (isWhole: boolean) => {
      const known = changes.current;
      const { states, ...owner } = latest.current;
      const isAsked = (token: AllowanceToken) =>
        isHeld(token, owner.currentWallet, owner.currentNetwork) ||
        Boolean(states?.[token.contractAddress]?.pendingTx);
      const asked = isWhole ? tokens : tokens.filter(isAsked);
      try {
        const query = { tokens: asked, protocol: QUANDREL_PROTOCOL, ...owner };
        const list = await getAllAllowanceAndPendingsByTokensAsync(query);
        if (!isCurrent) return;
        setHasFailed(false);
        // What was read before a change would show its switch as if nothing had been sent.
        if (known !== changes.current) return;
        hasRead = true;
        const found = list.map((state, index) => [asked[index]?.contractAddress ?? '', state]);
        setStates((all) => ({ ...all, ...Object.fromEntries(found) }));
      } catch (error) {
        captureQuandrelException(error);
        if (isCurrent) setHasFailed(true);
      }
    };
    refresh.current = async (isPull) => {
      if (isBusy) return;
      isBusy = true;
      clearTimeout(timer);
      setIsPulling(isPull);
      await read(isPull || !hasRead);
      if (!isCurrent) return;
      isBusy = false;
      setIsPulling(false);
      timer = setTimeout(() => refresh.current(false), PAUSE);
    };
    refresh.current(false);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [tokens]);

  return {
    states,
    hasFailed,
    isPulling,
    pull: () => refresh.current(true),
    setPending: ({ contractAddress }, pendingTx) => {
      changes.current += 1;
      setStates((all) => {
        const state = all?.[contractAddress];
        return state ? { ...all, [contractAddress]: { ...state, pendingTx } } : all;
      });
    },
  };
}
