import { buildModule } from './buildModules';
import { httpCache } from './httpCache';
import type { NativeParts } from './types';

export const loadKeyStore = () => import('./keyStore/index');

type KeyStore = Awaited<ReturnType<typeof loadKeyStore>>;

/** The key store is loaded at its first operation; all of them answer promises. */
const fromKeyStore = <Name extends 'KpxAPI' | 'WalletAPI'>(name: Name) =>
  new Proxy({} as KeyStore[Name], {
    get:
      (_target, operation) =>
      async (...request: unknown[]) => {
        const bridge: object = (await loadKeyStore())[name];
        return Reflect.apply(Reflect.get(bridge, operation), bridge, request);
      },
  });

/** The variable itself is compared: so the bundler leaves the module out of all builds for users. */
const HardWalletAPI =
  process.env.EXPO_PUBLIC_BUILD_ENV === 'DEVELOPMENT'
    ? (require('./localDevice') as typeof import('./localDevice')).localDevice
    : undefined;

const writtenHere: Partial<NativeParts> = {
  KpxAPI: fromKeyStore('KpxAPI'),
  WalletAPI: fromKeyStore('WalletAPI'),
  HardWalletAPI,
  HttpCache: httpCache,
};

/** The module that the build brings, else the one written here. */
export const nativeModule = <Name extends keyof NativeParts>(name: Name): NativeParts[Name] =>
  (buildModule(name) ?? writtenHere[name]) as NativeParts[Name];
