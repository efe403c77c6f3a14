import { launchImageLibraryAsync } from 'expo-image-picker';
import type { PickedImage } from './imagePickerTypes';

/** Lets the user choose a picture; null when they choose none. */
export async function pickImage(): Promise<PickedImage | null> {
  const { assets } = await launchImageLibraryAsync({ mediaTypes: ['images'], base64: true, quality: 0.8 });
  const [image] = assets ?? [];
  if (!image) return null;
  const { uri, width, height, base64, mimeType = 'image/jpeg' } = image;
  const fileName = image.fileName ?? uri.split('/').pop() ?? 'image.jpg';
  return { uri, fileName, mimeType, base64: base64 ?? '', width, height };
}
