import { useEffect, useRef } from 'react';

interface Loader<Result> {
  load: () => Promise<Result>;
  apply?: (result: Result) => void;
  fail?: (error: Error) => void;
}

/** Loads once for each key, where there is one; what comes when the key has changed is dropped. */
export function useLoader<Result>(key: string | null | undefined, loader: Loader<Result>) {
  const latest = useRef(loader);
  latest.current = loader;
  useEffect(() => {
    if (!key) return undefined;
    let isWanted = true;
    latest.current.load().then(
      (result) => isWanted && latest.current.apply?.(result),
      (error) => isWanted && latest.current.fail?.(error),
    );
    return () => {
      isWanted = false;
    };
  }, [key]);
}
