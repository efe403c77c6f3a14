import { hideAsync, preventAutoHideAsync } from 'expo-splash-screen';

export async function keepSplash(): Promise<void> {
  await preventAutoHideAsync();
}

export const hideSplash = (): Promise<void> => hideAsync();
