import * as Application from 'expo-application';
import Constants from 'expo-constants';
import * as Device from 'expo-device';
import { getCalendars, getLocales } from 'expo-localization';
import * as SecureStore from 'expo-secure-store';
import { Platform } from 'react-native';
import { initialWindowMetrics } from 'react-native-safe-area-context';
import type { DeviceInfo } from './deviceInfoTypes';
import { randomUUID } from './randomBytes';

const INSTALLATION_KEY = 'installation-id';
const NOTCH_INSET = 44;
const ISLAND_INSET = 59;

let uniqueId: string | undefined;

function readUniqueId(): string {
  if (Platform.OS === 'android') return Application.getAndroidId();
  const saved = SecureStore.getItem(INSTALLATION_KEY);
  if (saved) return saved;
  const fresh = randomUUID().toUpperCase();
  SecureStore.setItem(INSTALLATION_KEY, fresh, {
    keychainAccessible: SecureStore.AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY,
  });
  return fresh;
}

const topInset = () => (Platform.OS === 'ios' ? (initialWindowMetrics?.insets.top ?? 0) : 0);

export const deviceInfo: DeviceInfo = {
  getUniqueId() {
    uniqueId ??= readUniqueId();
    return uniqueId;
  },
  getSystemName: () => Platform.OS,
  getSystemVersion: () => Device.osVersion ?? String(Platform.Version),
  getApiLevel: () => Device.platformApiLevel ?? 0,
  getVersion: () => Application.nativeApplicationVersion ?? '',
  getBuildNumber: () => Application.nativeBuildVersion ?? '',
  getBundleId: () => Application.applicationId ?? '',
  getBrand: () => Device.brand ?? '',
  getModel: () => Device.modelName ?? '',
  getDeviceId: () => Device.modelId ?? Device.modelName ?? '',
  getUserAgent: async () => (await Constants.getWebViewUserAgentAsync()) ?? '',
  getDeviceLocaleTag: () => getLocales()[0]?.languageTag ?? '',
  getTimeZone: () => getCalendars()[0]?.timeZone ?? '',
  getCountryCode: () => getLocales()[0]?.regionCode ?? '',
  getDecimalSeparator: () => getLocales()[0]?.decimalSeparator ?? '.',
  hasNotch: () => topInset() >= NOTCH_INSET,
  hasDynamicIsland: () => topInset() >= ISLAND_INSET,
  isEmulator: () => !Device.isDevice,
};
