import { doNothing } from '@/base/errorReporter';
import { captureScreen } from '@/platform/screenCapture';
import type { CaptureOptions } from '@/platform/screenCaptureTypes';
import { share } from '@/platform/share';
import type { ShareContent } from '@/platform/shareTypes';
import { requestStoragePermission } from '@/platform/storagePermission';

/** Rejects when the user refuses the permission or leaves the sheet without sharing. */
export async function openShareSheet(content: ShareContent): Promise<void> {
  // Only files need the permission.
  if (content.type && (await requestStoragePermission()) !== 'granted') throw new Error('not_allowed!');
  return share(content);
}

/** The whole screen as the data URI of a PNG picture. */
export const captureScreenImage = async (options?: CaptureOptions): Promise<string> => captureScreen(options);

/** Shares a picture of the screen; the caller need not know whether the user did. */
export async function shareScreen(title: string, subject: string): Promise<void> {
  await captureScreenImage()
    .then((url) => openShareSheet({ title, subject, url, type: 'image/png' }))
    .catch(doNothing);
}
