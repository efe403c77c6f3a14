/*
 * Checks when sharing asks for the storage permission and which failures reach the caller, with
 * the device's functions replaced by mocks.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { openShareSheet, shareScreen } from '@/services/support/sharing';

const device = vi.hoisted(() => ({
  permission: vi.fn(),
  capture: vi.fn(),
  share: vi.fn(),
}));

vi.mock('@/platform/share', () => ({ share: device.share }));
vi.mock('@/platform/screenCapture', () => ({ captureScreen: device.capture }));
vi.mock('@/platform/storagePermission', () => ({ requestStoragePermission: device.permission }));

const picture = { title: 'QR', url: 'data:image/png;base64,AA==', type: 'image/png' };

beforeEach(() => {
  // A reset also drops the answers set by a test, such as a refused permission, so the good ones
  // are set again.
  vi.resetAllMocks();
  device.permission.mockResolvedValue('granted');
  device.capture.mockResolvedValue(picture.url);
});

it('asks for the storage permission before it shares a file, and only then', async () => {
  await openShareSheet({ title: 'Link', url: 'https://a.b' });
  expect(device.permission).not.toHaveBeenCalled();
  await openShareSheet(picture);
  expect(device.share).toHaveBeenLastCalledWith(picture);

  device.permission.mockResolvedValue('denied');
  await expect(openShareSheet(picture)).rejects.toThrow('not_allowed!');
  // The refusal comes before the sheet opens, so the count stays at the two earlier calls.
  expect(device.share).toHaveBeenCalledTimes(2);
});

it('shares a picture of the screen and hides every failure', async () => {
  await shareScreen('Velmora', 'Wallet');
  expect(device.share).toHaveBeenCalledWith({ ...picture, title: 'Velmora', subject: 'Wallet' });

  device.share.mockRejectedValue(new Error('User did not share'));
  await shareScreen('Velmora', 'Wallet');
  // This throws at once and not through a promise, yet the async `captureScreenImage` turns it
  // into a rejection that `shareScreen` can catch.
  device.capture.mockImplementation(() => {
    throw new Error('no screen');
  });
  await shareScreen('Velmora', 'Wallet');
  // The third attempt fails at the picture and never gets as far as sharing.
  expect(device.share).toHaveBeenCalledTimes(2);
});
