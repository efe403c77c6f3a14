/*
 * Gathers what is known of the system, the network, the user and the app into one plain object
 * with a group for each. The values are read at the time of the call and none are kept here; the
 * wallet is the only thing handed in.
 */
import { Platform } from 'react-native';
import {
  getCountry,
  getDeviceLocale,
  getDeviceToken,
  getSystemVersion,
  getTimeZone,
  getUserAgent,
} from '@/base/device';
import { deviceInfo } from '@/platform/deviceInfo';
import { selectLocale } from '@/store/deviceSelectors';
import { selectNetInfoState } from '@/store/localData/globalSelectors';
import type { WalletRecord } from '@/store/models/types';

/**
 * Only the address is needed, and null or undefined stands for no wallet, which leaves address
 * undefined.
 */
type Wallet = Pick<WalletRecord, 'address'> | null | undefined;

/**
 * The locale here is the device's, while getApplicationInfo gives the one from the store; the two
 * can differ.
 */
export const getSystemInfo = () => ({
  platform: Platform.OS,
  version: getSystemVersion(),
  locale: getDeviceLocale(),
  timezone: getTimeZone(),
  country: getCountry().code,
});

export function getNetworkInfo(): object {
  const { type, details } = selectNetInfoState();
  // Without a type the result is an empty object. The details lie flat beside the type, and
  // details that are null or undefined add nothing.
  return type ? { type, ...details } : {};
}

export const getUserInfo = (wallet: Wallet) => ({
  address: wallet?.address,
  deviceToken: getDeviceToken(),
});

/**
 * version is the build number of the app, unlike the version in getSystemInfo, which is that of
 * the operating system.
 */
export const getApplicationInfo = () => ({
  version: deviceInfo.getBuildNumber(),
  userAgent: getUserAgent(),
  locale: selectLocale(),
});

/** What the page that checks the connection is told. */
export const getDeviceEnvInfo = (wallet: Wallet) => ({
  system: getSystemInfo(),
  network: getNetworkInfo(),
  user: getUserInfo(wallet),
  application: getApplicationInfo(),
});
