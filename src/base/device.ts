import { CODEPUSH_VERSION } from '@/base/constants';
import { COUNTRY_NAMES } from '@/base/countries';
import { is } from '@/base/is';
import { randomId } from '@/base/randomId';
import { KEYS, storage } from '@/base/storage';
import { deviceInfo } from '@/platform/deviceInfo';

export default deviceInfo;

/** Some devices report no id, or one of zeros only. */
const isUsable = (token: string | null): token is string => Boolean(token) && !/^0+$/.test(token ?? '');

let deviceToken: string | undefined;

/** Names this installation towards the backend, crash reporting and analytics. */
export const getDeviceToken = (): string => deviceToken ?? deviceInfo.getUniqueId();

/** Settles the device token of this run. */
export async function resetDeviceToken(): Promise<void> {
  try {
    const uniqueId = deviceInfo.getUniqueId();
    const stored = isUsable(uniqueId) ? uniqueId : await storage.getItem(KEYS.DEVICE_TOKEN);
    deviceToken = isUsable(stored) ? stored : `fbrnd-${randomId()}`;
  } catch {
    // What can't be read may still be there: this run's token must not replace it.
    deviceToken = `fbrnd-${randomId()}`;
    return;
  }
  storage.setItem(KEYS.DEVICE_TOKEN, deviceToken).catch(() => {
    // The next start settles the token anew.
  });
}

export const deviceTokenInstance = { getDeviceToken, resetDeviceToken };

export const getVersion = (): string => deviceInfo.getVersion();
export const getReadableVersion = (): string => `${deviceInfo.getVersion()}.${deviceInfo.getBuildNumber()}`;
export const getSystemVersion = (): string => deviceInfo.getSystemVersion();
export const getAPILevel = (): number => deviceInfo.getApiLevel();
export const getDeviceLocale = (): string => deviceInfo.getDeviceLocaleTag();
export const getTimeZone = (): string => deviceInfo.getTimeZone();

export function getCountry(): { code: string; name: string } {
  const code = deviceInfo.getCountryCode();
  return { code, name: COUNTRY_NAMES[code] ?? code };
}

/** The client version string that every backend call carries. */
export const getUserAgent = (): string =>
  [deviceInfo.getSystemName(), getReadableVersion(), CODEPUSH_VERSION].join(':');
export const getVersionFromAgent = (userAgent: string): string | undefined => userAgent.split(':')[1];

const SMARTISAN_IDS =
  /^(OS103|OS105|OC105|OC106|OD103|OD105|SM701|SM705|SM801|SM901|SM919|YQ601|YQ603|YQ605|YQ607|DE106)$/i;

export const isXiaomi = /xiaomi/i.test(deviceInfo.getBrand());
export const isRedmi = /redmi/i.test(deviceInfo.getBrand());
export const isSmartisan = SMARTISAN_IDS.test(deviceInfo.getDeviceId());
export const isPixel2 = /^pixel 2$/i.test(deviceInfo.getDeviceId());
export const isGTAndroidP = is.android() && getAPILevel() >= 28;
export const isLTAndroidO = is.android() && getAPILevel() < 26;
