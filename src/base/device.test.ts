import { beforeEach, expect, it, vi } from 'vitest';
import { getDeviceToken, getUserAgent, getVersionFromAgent, resetDeviceToken } from '@/base/device';
import { deviceInfo } from '@/platform/deviceInfo';
import { keyValueStorage } from '@/platform/keyValueStorage';

const stored = () => keyValueStorage.getItem('DEVICE_TOKEN');

beforeEach(async () => {
  vi.restoreAllMocks();
  await keyValueStorage.clear();
});

it.each([
  ['takes a usable id of the platform over the stored token', 'platform-id', 'old', /^platform-id$/],
  ['keeps the stored token on a device without an id', '0000000000000000', 'old', /^old$/],
  ['draws a token where neither is usable', '', '000', /^fbrnd-[\w-]{21}$/],
])('%s', async (_, uniqueId, earlier, expected) => {
  vi.spyOn(deviceInfo, 'getUniqueId').mockReturnValue(uniqueId);
  await keyValueStorage.setItem('DEVICE_TOKEN', earlier);
  await resetDeviceToken();
  expect(getDeviceToken()).toMatch(expected);
  await vi.waitFor(async () => expect(await stored()).toBe(getDeviceToken()));
});

it('starts with a passing token when the stored one cannot be read, and leaves that one alone', async () => {
  await keyValueStorage.setItem('DEVICE_TOKEN', 'old');
  vi.spyOn(deviceInfo, 'getUniqueId').mockReturnValue('');
  const { storage } = await import('@/base/storage');
  vi.spyOn(storage, 'getItem').mockRejectedValue(new Error('locked'));
  await resetDeviceToken();
  expect(getDeviceToken()).toMatch(/^fbrnd-/);
  expect(await stored()).toBe('old');
});

it('names the client version in three fields', () => {
  vi.spyOn(deviceInfo, 'getSystemName').mockReturnValue('android');
  vi.spyOn(deviceInfo, 'getVersion').mockReturnValue('2.13.0');
  vi.spyOn(deviceInfo, 'getBuildNumber').mockReturnValue('5');
  expect(getUserAgent()).toBe('android:2.13.0.5:77');
  expect(getVersionFromAgent(getUserAgent())).toBe('2.13.0.5');
});
