import { type DependencyList, useEffect, useRef } from 'react';
import { ErrorReporter } from '@/base/errorReporter';

/**
 * Runs the function after the first rendering and again whenever a dependency changes.
 * A failure goes to `onError`, or to crash reporting without one.
 */
export function useAsync(
  run: () => unknown,
  dependencies: DependencyList,
  onError: (error: unknown) => void = ErrorReporter.captureException,
): void {
  useEffect(() => {
    (async () => run())().catch(onError);
    // biome-ignore lint/correctness/useExhaustiveDependencies: the caller names the dependencies
  }, dependencies);
}

/** The value that the screen had at its previous rendering. */
export function usePrevious<T>(value: T): T | undefined {
  const previous = useRef<T | undefined>(undefined);
  useEffect(() => {
    previous.current = value;
  });
  return previous.current;
}

export const hooks = { useAsync, usePrevious };
