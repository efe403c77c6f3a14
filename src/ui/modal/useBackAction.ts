import { useEffect } from 'react';
import { addBackListener } from '@/platform/backButton';
import { useEscapeKey } from './useEscapeKey';
import { useHandler } from './useHandler';

/** While active, the system's back button and the Escape key call the handler and nothing below it. */
export function useBackAction(isActive: boolean, handler: () => void) {
  const onBack = useHandler(handler);
  useEffect(() => {
    if (!isActive) return;
    return addBackListener(() => {
      onBack();
      return true;
    });
  }, [isActive, onBack]);
  useEscapeKey(isActive, handler);
}
