import { buildModule } from './buildModules';
import { httpCache } from './httpCache';
import { KpxAPI, WalletAPI } from './keyStore/index';
import type { NativeParts } from './types';

const writtenHere: Partial<NativeParts> = { KpxAPI, WalletAPI, HttpCache: httpCache };

/** The module that the build brings, else the one written here. */
export const nativeModule = <Name extends keyof NativeParts>(name: Name): NativeParts[Name] =>
  (buildModule(name) ?? writtenHere[name]) as NativeParts[Name];
