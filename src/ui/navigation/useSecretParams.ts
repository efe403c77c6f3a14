import { useEffect } from 'react';
import type { ScreenProps } from './withScreenComponent';

/**
 * For screens that get a secret, or a function that knows one, as a parameter. The navigator remembers the
 * routes of screens that are gone, so their parameters are emptied when they go.
 */
export function useSecretParams({ route }: ScreenProps): void {
  const params = route?.params as Record<string, unknown> | undefined;
  useEffect(
    () => () => {
      for (const name of Object.keys(params ?? {})) delete params?.[name];
    },
    [params],
  );
}
