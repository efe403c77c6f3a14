import { version } from '../../package.json';
import type { DeviceInfo } from './deviceInfoTypes';
import { randomUUID } from './randomBytes';
import { setting } from './settings';

const UNIQUE_ID_KEY = 'velmora.uniqueId';
let uniqueId: string | undefined;

function readUniqueId(): string {
  const saved = globalThis.window?.localStorage?.getItem(UNIQUE_ID_KEY);
  if (saved) return saved;
  const fresh = randomUUID();
  globalThis.window?.localStorage?.setItem(UNIQUE_ID_KEY, fresh);
  return fresh;
}

const userAgent = () => globalThis.navigator?.userAgent ?? '';
const localeTag = () => globalThis.navigator?.language ?? Intl.DateTimeFormat().resolvedOptions().locale;

/** The browser stands for the device. */
export const deviceInfo: DeviceInfo = {
  getUniqueId() {
    uniqueId ??= readUniqueId();
    return uniqueId;
  },
  getSystemName: () => 'web',
  getSystemVersion: () => /(?:Chrome|Firefox|Version)\/([\d.]+)/.exec(userAgent())?.[1] ?? '',
  getApiLevel: () => 0,
  getVersion: () => version,
  getBuildNumber: () => setting('BUILD_NUMBER', '1'),
  getBundleId: () => setting('APP_ID', 'com.velmora.wallet'),
  getBrand: () => /Edg|Firefox|Chrome|Safari/.exec(userAgent())?.[0] ?? '',
  getModel: () => globalThis.navigator?.platform ?? '',
  getDeviceId: () => globalThis.navigator?.platform ?? '',
  getUserAgent: async () => userAgent(),
  getDeviceLocaleTag: localeTag,
  getTimeZone: () => Intl.DateTimeFormat().resolvedOptions().timeZone,
  getCountryCode: () => new Intl.Locale(localeTag()).maximize().region ?? '',
  getDecimalSeparator: () => new Intl.NumberFormat(localeTag()).format(0.1).charAt(1),
  hasNotch: () => false,
  hasDynamicIsland: () => false,
  isEmulator: () => false,
};
