/*
 * Stores one string per device in secure storage, with the device id in the key so that two
 * devices never share an entry.
 */
import { secureStorage } from '@/platform/secureStorage';

const keyOf = (deviceId: string) => `torviBindingCode:${deviceId}`;

/** The codes that tie devices to this phone. */
export const bindingCodes = {
  get: (deviceId: string): Promise<string | null> => secureStorage.getItem(keyOf(deviceId)),
  set: (deviceId: string, code: string): Promise<void> => secureStorage.setItem(keyOf(deviceId), code),
  remove: (deviceId: string): Promise<void> => secureStorage.removeItem(keyOf(deviceId)),
};
