import { testKeyStore } from './testKeyStore';

const parts = testKeyStore();

/** In place of the native modules: the key store alone, in memory. */
export const nativeModule = (name: keyof typeof parts) => parts[name];
