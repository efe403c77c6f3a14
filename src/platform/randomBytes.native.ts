/*
 * Draws random bytes and UUIDs from Expo's crypto module.
 */
import * as ExpoCrypto from 'expo-crypto';

export const randomBytes = (length: number): Uint8Array => {
  const bytes = new Uint8Array(length);
  ExpoCrypto.getRandomValues(bytes);
  return bytes;
};

export const randomUUID = (): string => ExpoCrypto.randomUUID();
