import { useEffect, useRef } from 'react';
import { eventBus } from '@/base/eventBus';
import { PAGE_LEFT_EVENT } from '../flows/DAppFlowBase';

/** Takes a page's question back once the user has left the page. */
export function useLeftPage(host: string | undefined, close: () => void): void {
  const latest = useRef(close);
  latest.current = close;
  useEffect(() => {
    const handleLeft = (left: unknown) => {
      if (left === host) latest.current();
    };
    eventBus.on(PAGE_LEFT_EVENT, handleLeft);
    return () => void eventBus.removeListener(PAGE_LEFT_EVENT, handleLeft);
  }, [host]);
}
