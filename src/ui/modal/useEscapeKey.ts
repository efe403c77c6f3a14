import { useEffect } from 'react';
import { addEscapeListener } from './escapeKey';
import { useHandler } from './useHandler';

/** While active, the Escape key calls the handler, unless something above took the key. */
export function useEscapeKey(isActive: boolean, handler: () => void) {
  const onEscape = useHandler(handler);
  useEffect(() => (isActive ? addEscapeListener(onEscape) : undefined), [isActive, onEscape]);
}
