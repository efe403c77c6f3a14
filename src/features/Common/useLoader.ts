import { useEffect, useRef } from 'react';

/** Keys that change faster are being typed. */
const PAUSE = 200;

interface Loader<Result> {
  load: () => Promise<Result>;
  apply?: (result: Result) => void;
  fail?: (error: Error) => void;
}

/**
 * Loads once for each key, where there is one, and while the user types only after a pause. What comes when the key
 * has changed is dropped.
 */
export function useLoader<Result>(key: string | null | undefined, loader: Loader<Result>): void {
  const latest = useRef(loader);
  latest.current = loader;
  const lastChange = useRef(Number.NEGATIVE_INFINITY);
  useEffect(() => {
    if (!key) return undefined;
    let isWanted = true;
    const run = () =>
      void latest.current.load().then(
        (result) => isWanted && latest.current.apply?.(result),
        (error) => isWanted && latest.current.fail?.(error),
      );
    const isTyping = performance.now() - lastChange.current < PAUSE;
    lastChange.current = performance.now();
    const timer = isTyping ? setTimeout(run, PAUSE) : undefined;
    if (!isTyping) run();
    return () => {
      isWanted = false;
      clearTimeout(timer);
    };
  }, [key]);
}
