/*
 * Opens the system's camera or picture library through Expo and turns the first chosen asset into
 * a PickedImage, reading the bytes from the file where the picker gave none.
 */
import { readAsStringAsync } from 'expo-file-system/legacy';
import { launchCameraAsync, launchImageLibraryAsync, type MediaType } from 'expo-image-picker';
import type { PickedImage, PickOptions } from './imagePickerTypes';

const mediaTypes: Record<string, MediaType[]> = {
  photo: ['images'],
  video: ['videos'],
  mixed: ['images', 'videos'],
};

/** Lets the user choose a picture; null when they choose none. */
export async function pickImage(options: PickOptions = {}): Promise<PickedImage | null> {
  const { fromCamera, media = 'photo', allowsEditing } = options;
  const pick = fromCamera ? launchCameraAsync : launchImageLibraryAsync;
  const { assets } = await pick({ mediaTypes: mediaTypes[media], allowsEditing, base64: true, quality: 0.8 });
  const [image] = assets ?? [];
  // A cancelled choice has null assets, which become an empty list and so no image.
  if (!image) return null;
  const { uri, width, height, base64, mimeType = 'image/jpeg' } = image;
  const fileName = image.fileName ?? uri.split('/').pop() ?? 'image.jpg';
  // Films come without their bytes.
  const bytes = base64 ?? (await readAsStringAsync(uri, { encoding: 'base64' }));
  return { uri, fileName, mimeType, base64: bytes, width, height };
}
