import { useEffect, useRef, useState } from 'react';

export interface Reading<Result> {
  isDone: boolean;
  result?: Result;
  error?: unknown;
}

/** Reads once, when the preview opens, what is to be shown. */
export function useReading<Result>(read: () => Promise<Result>): Reading<Result> {
  const [reading, setReading] = useState<Reading<Result>>({ isDone: false });
  const first = useRef(read).current;
  useEffect(() => {
    let isOpen = true;
    const finish = (found: Partial<Reading<Result>>) => isOpen && setReading({ isDone: true, ...found });
    first().then(
      (result) => finish({ result }),
      (error) => finish({ error }),
    );
    return () => {
      isOpen = false;
    };
  }, [first]);
  return reading;
}
