/*
 * Derives the connection's state from the browser's online flag and follows its events until the
 * returned function is called. Without a window nothing is subscribed.
 */
import type { Connectivity } from './connectivityTypes';

function currentConnectivity(): Connectivity {
  const isConnected = globalThis.navigator?.onLine ?? null;
  // The flag does not tell the kind of network, so whatever is not offline is "unknown".
  return { isConnected, type: isConnected === false ? 'none' : 'unknown', details: null };
}

export const fetchConnectivity = async (): Promise<Connectivity> => currentConnectivity();

export function onConnectivityChange(listener: (state: Connectivity) => void): () => void {
  const page = globalThis.window;
  const report = () => listener(currentConnectivity());
  page?.addEventListener('online', report);
  page?.addEventListener('offline', report);
  return () => {
    page?.removeEventListener('online', report);
    page?.removeEventListener('offline', report);
  };
}

/**
 * Browsers fire `online` on the change from offline, so no earlier state is remembered.
 */
export function onReconnect(listener: () => void): () => void {
  const page = globalThis.window;
  page?.addEventListener('online', listener);
  return () => page?.removeEventListener('online', listener);
}
