import { useCallback, useLayoutEffect, useRef } from 'react';

/** A function that stays the same and calls the latest handler. React 19.2's own one keeps the first within `memo`. */
export function useHandler(handler: () => void): () => void {
  const latest = useRef(handler);
  useLayoutEffect(() => {
    latest.current = handler;
  });
  return useCallback(() => latest.current(), []);
}
