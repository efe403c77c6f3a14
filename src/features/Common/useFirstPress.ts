import { useRef } from 'react';

const PAUSE = 300;

/** A handler that acts on the first press of a burst and ignores the others, each within `pause` of the last. */
export function useFirstPress(handler: () => void, pause = PAUSE): () => void {
  const lastPress = useRef(Number.NEGATIVE_INFINITY);
  return () => {
    const now = performance.now();
    const isFirst = now - lastPress.current >= pause;
    lastPress.current = now;
    if (isFirst) handler();
  };
}
