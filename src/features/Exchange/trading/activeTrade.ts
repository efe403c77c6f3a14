import { useEffect, useSyncExternalStore } from 'react';
import type { Trade } from './trade';

/**
 * The trades of the focused screens, the latest at the end. The Market tab stays focused below a trading screen of its
 * own, but there is one quote channel and one cache of gas prices: only the latest screen uses them.
 */
let focusedTrades: Trade[] = [];
const listeners = new Set<() => void>();

function setFocusedTrades(trades: Trade[]): void {
  focusedTrades = trades;
  for (const listener of listeners) listener();
}

function subscribe(listener: () => void) {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export const getActiveTrade = (): Trade | undefined => focusedTrades.at(-1);

/** Whether the screen of this trade is the one that is in use. */
export function useIsInUse(trade: Trade): boolean {
  const isActive = () => getActiveTrade() === trade;
  return useSyncExternalStore(subscribe, isActive, isActive);
}

/** As above, for the screen itself: it tells whether it is focused. */
export function useIsActiveTrade(trade: Trade, isFocused: boolean): boolean {
  useEffect(() => {
    if (!isFocused) return;
    setFocusedTrades([...focusedTrades, trade]);
    return () => setFocusedTrades(focusedTrades.filter((other) => other !== trade));
  }, [trade, isFocused]);
  return useIsInUse(trade);
}
