import { cacheDirectory, getInfoAsync } from 'expo-file-system/legacy';
import { Image } from 'expo-image';
import type { HttpCacheModule } from './types';

// Where the image library keeps downloaded pictures on Android and on iOS.
const PICTURE_FOLDERS = ['image_manager_disk_cache', 'com.hackemist.SDImageCache'];

async function sizeOf(folder: string): Promise<number> {
  const info = await getInfoAsync(`${cacheDirectory}${folder}`);
  return info.exists ? info.size : 0;
}

/** The cache of downloaded pictures. */
export const httpCache: HttpCacheModule | undefined = {
  async getSizes() {
    const sizes = await Promise.all(PICTURE_FOLDERS.map(sizeOf));
    return sizes.reduce((sum, size) => sum + size, 0);
  },
  async clear() {
    await Promise.all([Image.clearDiskCache(), Image.clearMemoryCache()]);
  },
};
