import { secureStorage } from '@/platform/secureStorage';
import type { DeviceState } from '@/store/state';
import { reportEntry } from './storedSlices';

const AUTH_TOKEN_KEY = 'authToken';

export const removeAuthToken = (): Promise<void> => secureStorage.removeItem(AUTH_TOKEN_KEY);

/** Keeps the login token in the secure storage, one write after the other. */
export function makeAuthTokenStorage() {
  let stored: string | null | undefined;
  let lastWrite = Promise.resolve();

  return {
    /** Older versions wrote the token in the clear, among the device's data. */
    async read(device: Partial<DeviceState>): Promise<string | null> {
      if (device.authToken) return device.authToken;
      try {
        stored = await secureStorage.getItem(AUTH_TOKEN_KEY);
        return stored;
      } catch (error) {
        reportEntry(error, AUTH_TOKEN_KEY);
        return null;
      }
    },

    /** Resolves when the token is stored, or its refusal is reported. */
    write(token: string | null): Promise<void> {
      if (token === stored) return lastWrite;
      stored = token;
      lastWrite = lastWrite
        .then(() => (token ? secureStorage.setItem(AUTH_TOKEN_KEY, token) : removeAuthToken()))
        .catch((error) => reportEntry(error, AUTH_TOKEN_KEY));
      return lastWrite;
    },
  };
}
