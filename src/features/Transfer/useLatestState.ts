import { useRef, useState } from 'react';

/** State whose latest value can also be read between two renderings, as answers of the chain need it. */
export function useLatestState<State extends object>(initialise: () => State) {
  const [state, setState] = useState(initialise);
  const latest = useRef(state);
  const operations = useRef({
    now: () => latest.current,
    change: (changes: Partial<State>) => {
      latest.current = { ...latest.current, ...changes };
      setState(latest.current);
    },
  });
  return { state, ...operations.current };
}
