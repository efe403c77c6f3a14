import { cacheDirectory, writeAsStringAsync } from 'expo-file-system/legacy';
import { shareAsync } from 'expo-sharing';
import { Platform, Share } from 'react-native';
import { fileExtension, parseDataUri } from './dataUri';
import type { ShareContent } from './shareTypes';

/** The system's share sheet. Rejects when the user leaves it without sharing, where the system tells. */
export async function share({ title, message, url, subject, type }: ShareContent): Promise<void> {
  const data = url ? parseDataUri(url) : undefined;
  if (data) {
    const file = `${cacheDirectory}velmora-share.${fileExtension(type ?? data.type)}`;
    await writeAsStringAsync(file, data.base64, { encoding: 'base64' });
    await shareAsync(file, { mimeType: type ?? data.type, dialogTitle: title ?? subject });
    return;
  }
  // Android's sheet takes one text, iOS text and address apart.
  const content =
    Platform.OS === 'ios' && url
      ? { title, message, url }
      : { title, message: [message, url].filter(Boolean).join(' ') };
  const result = await Share.share(content, { subject, dialogTitle: title });
  if (result.action === Share.dismissedAction) throw new Error('User did not share');
}
