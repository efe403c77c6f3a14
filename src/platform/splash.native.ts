import { hideAsync, preventAutoHideAsync } from 'expo-splash-screen';
import type { ReactElement } from 'react';

export async function keepSplash(): Promise<void> {
  await preventAutoHideAsync();
}

export const hideSplash = (): Promise<void> => hideAsync();

// A phone draws its start picture without the scripts.
export const drawSplash = (_copy: ReactElement): void => {};
export const replaceSplash = (): void => {};
export const rememberNextStart = (_page: 'landing' | 'home'): void => {};
export const opensOnLanding = (): boolean => false;
