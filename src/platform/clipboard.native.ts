/*
 * Puts text on the phone's clipboard and reads it back through expo-clipboard.
 */
import { getStringAsync, setStringAsync } from 'expo-clipboard';

export async function setString(text: string): Promise<void> {
  await setStringAsync(text);
}

export const getString = (): Promise<string> => getStringAsync();
