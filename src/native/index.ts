import { buildModule } from './buildModules';
import { httpCache } from './httpCache';
import { KpxAPI, WalletAPI } from './keyStore/index';
import type { NativeParts } from './types';

/** The variable itself is compared: so the bundler leaves the module out of all builds for users. */
const HardWalletAPI =
  process.env.EXPO_PUBLIC_BUILD_ENV === 'DEVELOPMENT'
    ? (require('./localDevice') as typeof import('./localDevice')).localDevice
    : undefined;

const writtenHere: Partial<NativeParts> = { KpxAPI, WalletAPI, HardWalletAPI, HttpCache: httpCache };

/** The module that the build brings, else the one written here. */
export const nativeModule = <Name extends keyof NativeParts>(name: Name): NativeParts[Name] =>
  (buildModule(name) ?? writtenHere[name]) as NativeParts[Name];
