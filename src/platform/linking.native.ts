import { Linking } from 'react-native';
import { takeRestart } from './scriptRestart';

/** After a restart of the app's own the system tells the link again, though it has been dealt with. */
export const getInitialUrl = async (): Promise<string | null> =>
  (await takeRestart().catch(() => false)) ? null : Linking.getInitialURL();

export function onUrl(listener: (url: string) => void): () => void {
  const subscription = Linking.addEventListener('url', ({ url }) => listener(url));
  return () => subscription.remove();
}

export async function openUrl(url: string): Promise<void> {
  await Linking.openURL(url);
}

export const openSettings = (): Promise<void> => Linking.openSettings();
