/*
 * Reads and watches the app's state through React Native, passing both through nameOf so that they
 * agree on the names.
 */
import { AppState } from 'react-native';
import type { AppStateName } from './appStateTypes';

/**
 * Null and any other state count as active.
 */
const nameOf = (state: string | null): AppStateName =>
  state === 'background' || state === 'inactive' ? state : 'active';

export const getAppState = (): AppStateName => nameOf(AppState.currentState);

export function onAppStateChange(listener: (state: AppStateName) => void): () => void {
  const subscription = AppState.addEventListener('change', (state) => listener(nameOf(state)));
  return () => subscription.remove();
}
