/*
 * Derives the app's state from the page's visibility: hidden means background, everything else
 * active. Without a document the state is active and the listener is never called.
 */
import type { AppStateName } from './appStateTypes';

export function getAppState(): AppStateName {
  return globalThis.document?.visibilityState === 'hidden' ? 'background' : 'active';
}

export function onAppStateChange(listener: (state: AppStateName) => void): () => void {
  const page = globalThis.document;
  const report = () => listener(getAppState());
  page?.addEventListener('visibilitychange', report);
  return () => page?.removeEventListener('visibilitychange', report);
}
