import { useEffect, useRef } from 'react';

const PAUSE = 200;

interface Lookup<Answer> {
  ask: () => Promise<Answer>;
  take: (answer: Answer) => void;
  fail?: (error: Error) => void;
}

/**
 * Asks the chain whenever the key changes, unless it is empty; while the user types, only after a pause. An answer
 * that comes when the key has changed again is dropped.
 */
export function useLookup<Answer>(key: string, lookup: Lookup<Answer>): void {
  const latest = useRef(lookup);
  latest.current = lookup;
  const lastChange = useRef(Number.NEGATIVE_INFINITY);
  useEffect(() => {
    if (!key) return;
    let isCurrent = true;
    const run = () =>
      latest.current.ask().then(
        (answer) => isCurrent && latest.current.take(answer),
        (error) => isCurrent && latest.current.fail?.(error),
      );
    const isTyping = performance.now() - lastChange.current < PAUSE;
    lastChange.current = performance.now();
    const timer = setTimeout(run, isTyping ? PAUSE : 0);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [key]);
}
