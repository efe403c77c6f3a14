import { useRef } from 'react';

const PAUSE = 300;

/** A handler that acts on the first press of a burst and ignores the others. */
export function useFirstPress(handler: () => void): () => void {
  const lastPress = useRef(Number.NEGATIVE_INFINITY);
  return () => {
    const now = performance.now();
    const isFirst = now - lastPress.current >= PAUSE;
    lastPress.current = now;
    if (isFirst) handler();
  };
}
