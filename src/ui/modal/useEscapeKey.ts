import { useEffect, useRef } from 'react';
import { addEscapeListener } from './escapeKey';

/** While active, the Escape key calls the handler, unless something above took the key. */
export function useEscapeKey(isActive: boolean, handler: () => void) {
  const latest = useRef(handler);
  latest.current = handler;
  useEffect(() => (isActive ? addEscapeListener(() => latest.current()) : undefined), [isActive]);
}
