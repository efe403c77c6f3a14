/** What Expo's modules know of the phone, and do with it. */
import { type Bytes, bytesOf, fromBase64, toBase64 } from '../bytes';
import { call, device, isAndroid } from '../host';
import { soon } from '../loop';
import { nativeFetch } from './fetch';
import { sqlite } from './sqlite';

const { version, platform, insets } = device;
const FOLDER = 'file:///data/user/0/app/';
const folders = {
  documentDirectory: `${FOLDER}files/`,
  cacheDirectory: `${FOLDER}cache/`,
  bundleDirectory: 'asset:///',
};
const granted = async () => ({ status: 'granted', granted: true, canAskAgain: true, expires: 'never' });

/** What the phone keeps safe outlives the app's process. */
const secrets = new Map(Object.entries(call('secrets')));
const keepSecret = (key: string, value: string | null) => {
  if (value === null) secrets.delete(key);
  else secrets.set(key, value);
  call('keepSecret', key, value);
};

let clipboard = '';

const [STRONG_BIOMETRICS, FINGERPRINT, FACE] = [3, 1, 2];
const knowsOwner = () => call('isOwner') !== null;

/** What is kept for the owner alone asks for a finger or a face. */
function checkOwner({ requireAuthentication }: { requireAuthentication?: boolean } = {}): void {
  if (!requireAuthentication || call('isOwner')) return;
  throw new Error(
    isAndroid
      ? 'Could not Authenticate the user: User canceled the authentication. Cancel'
      : 'User canceled the operation.',
  );
}

export const expoParts: Record<string, object> = {
  ExpoSQLite: sqlite,
  ExpoFetchModule: nativeFetch,
  ExpoCrypto: {
    getRandomValues: (array: Bytes) => bytesOf(array).set(fromBase64(call('random', array.byteLength))),
    randomUUID: () => call('uuid'),
    digest: (algorithm: string, output: Bytes, data: Bytes) =>
      bytesOf(output).set(fromBase64(call('digest', algorithm, toBase64(data)))),
  },
  ExpoSecureStore: {
    getValueWithKeyAsync: (key: string, options?: object) =>
      soon(() => {
        if (secrets.has(key)) checkOwner(options);
        return secrets.get(key) ?? null;
      }),
    setValueWithKeyAsync: (value: string, key: string, options?: object) =>
      soon(() => {
        if (isAndroid) checkOwner(options);
        keepSecret(key, value);
      }),
    deleteValueWithKeyAsync: (key: string) => soon(() => keepSecret(key, null)),
    getValueWithKeySync: (key: string) => secrets.get(key) ?? null,
    setValueWithKeySync: (value: string, key: string) => keepSecret(key, value),
    canUseBiometricAuthentication: knowsOwner,
  },
  ExpoLocalization: {
    getLocales: () => [
      {
        languageTag: 'en-US',
        languageCode: 'en',
        languageScriptCode: null,
        regionCode: 'US',
        languageRegionCode: 'US',
        currencyCode: 'USD',
        currencySymbol: '$',
        languageCurrencyCode: 'USD',
        languageCurrencySymbol: '$',
        decimalSeparator: '.',
        digitGroupingSeparator: ',',
        textDirection: 'ltr',
        measurementSystem: 'metric',
        temperatureUnit: 'celsius',
      },
    ],
    getCalendars: () => [
      { calendar: 'gregory', timeZone: 'Europe/Berlin', uses24hourClock: true, firstWeekday: 2 },
    ],
  },
  ExponentConstants: {
    manifest: JSON.stringify({ name: 'Velmora', slug: 'velmora', version, scheme: ['velmorav2'] }),
    sessionId: 'session',
    executionEnvironment: 'bare',
    statusBarHeight: insets.top,
    deviceName: 'Phone',
    isHeadless: false,
    debugMode: false,
    systemFonts: [],
    platform: { [platform]: {} },
    // Android names its HTTP client, not its web view.
    getWebViewUserAgentAsync: async () =>
      isAndroid
        ? 'Dalvik/2.1.0 (Linux; U; Android 15; Pixel 9 Build/AP4A)'
        : 'Mozilla/5.0 (iPhone; CPU iPhone OS 18_5 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Mobile/15E148',
  },
  ExpoApplication: {
    applicationName: 'Velmora',
    applicationId: 'com.velmora.wallet',
    nativeApplicationVersion: version,
    nativeBuildVersion: '1',
    ...(isAndroid ? { androidId: '0123456789abcdef' } : { getIosIdForVendorAsync: async () => 'phone' }),
  },
  ExpoDevice: {
    isDevice: true,
    deviceType: 1,
    deviceYearClass: 2024,
    totalMemory: 8e9,
    supportedCpuArchitectures: ['arm64-v8a'],
    deviceName: 'Phone',
    osBuildId: 'build',
    ...(isAndroid
      ? {
          brand: 'google',
          manufacturer: 'Google',
          modelName: 'Pixel 9',
          osName: 'Android',
          osVersion: '15',
          platformApiLevel: 35,
        }
      : {
          brand: 'Apple',
          manufacturer: 'Apple',
          modelName: 'iPhone 16',
          modelId: 'iPhone17,3',
          osName: 'iOS',
          osVersion: '18.5',
        }),
  },
  ExponentFileSystem: {
    ...folders,
    getInfoAsync: async (uri: string) => ({ exists: false, isDirectory: false, uri }),
    writeAsStringAsync: async () => {},
    readAsStringAsync: async () => '',
  },
  FileSystem: folders,
  ExpoAsset: { downloadAsync: async (url: string) => url },
  ExpoFontLoader: { getLoadedFonts: () => [], loadAsync: async () => {} },
  ExpoSplashScreen: { preventAutoHideAsync: async () => true, hide() {}, hideAsync: async () => {} },
  ExpoScreenOrientation: {
    lockAsync: async () => {},
    getOrientationAsync: async () => 1,
    getOrientationLockAsync: async () => 2,
    supportsOrientationLockAsync: async () => true,
  },
  ExpoLocalAuthentication: {
    hasHardwareAsync: async () => true,
    isEnrolledAsync: async () => knowsOwner(),
    getEnrolledLevelAsync: async () => (knowsOwner() ? STRONG_BIOMETRICS : 0),
    supportedAuthenticationTypesAsync: async () => [isAndroid ? FINGERPRINT : FACE],
    authenticateAsync: async () =>
      call('isOwner') ? { success: true } : { success: false, error: 'user_cancel' },
    cancelAuthenticate: async () => {},
  },
  ExpoClipboard: {
    getStringAsync: async () => clipboard,
    setStringAsync: async (text: string) => {
      clipboard = text;
      return true;
    },
  },
  ExpoUpdates: {
    isEnabled: false,
    isEmergencyLaunch: false,
    emergencyLaunchReason: null,
    isEmbeddedLaunch: true,
    launchDuration: 10,
    isUsingEmbeddedAssets: true,
    updateId: '',
    checkAutomatically: 'NEVER',
    runtimeVersion: '',
    channel: '',
    localAssets: {},
    initialContext: {
      isUpdateAvailable: false,
      isUpdatePending: false,
      isChecking: false,
      isDownloading: false,
      isRestarting: false,
      restartCount: 0,
      sequenceNumber: 0,
      downloadProgress: 0,
    },
  },
  ExpoTaskManager: { EVENT_NAME: 'TaskManager.executeTask', isAvailableAsync: async () => true },
  ExpoNotificationsEmitter: { getLastNotificationResponse: () => null, clearLastNotificationResponse() {} },
  ExponentImagePicker: {
    requestMediaLibraryPermissionsAsync: granted,
    launchImageLibraryAsync: async () => {
      const picture = call('picture');
      const place = { uri: `${FOLDER}cache/picture`, width: 1, height: 1, type: 'image' };
      return { canceled: !picture, assets: picture && [{ ...picture, ...place }] };
    },
  },
  ExpoCamera: { getCameraPermissionsAsync: granted, requestCameraPermissionsAsync: granted },
};
