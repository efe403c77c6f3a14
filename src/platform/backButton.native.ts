import { BackHandler } from 'react-native';

/** The listener added last is asked first; the first that answers true has handled the press. */
export function addBackListener(listener: () => boolean): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', listener);
  return () => subscription.remove();
}

export const exitApp = (): void => BackHandler.exitApp();
