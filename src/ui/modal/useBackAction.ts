import { useEffect, useRef } from 'react';
import { addBackListener } from '@/platform/backButton';
import { useEscapeKey } from './useEscapeKey';

/** While active, the system's back button and the Escape key call the handler and nothing below it. */
export function useBackAction(isActive: boolean, handler: () => void) {
  const latest = useRef(handler);
  latest.current = handler;
  useEffect(() => {
    if (!isActive) return;
    return addBackListener(() => {
      latest.current();
      return true;
    });
  }, [isActive]);
  useEscapeKey(isActive, handler);
}
