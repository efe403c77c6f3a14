/*
 * Builds the plain Redux actions for the device part of the state, such as settings, security,
 * tokens and versions. Each creator wraps its one argument together with a `type` and has no other
 * effect, so nothing changes until the result is dispatched. The argument sits under a field of
 * its own name and not under a common `payload`, so a reducer must read exactly that field.
 */
import type { DeviceState, DistributionInfo, LatestVersion } from '@/store/state';

/**
 * Reducers tell actions apart by these texts, so each must stay distinct.
 */
export const SET_LOCALE = 'SET_LOCALE';
export const SET_TRANSLATION = 'SET_TRANSLATION';
export const SET_DISTRIBUTION_INFO = 'SET_DISTRIBUTION_INFO';
export const SET_CURRENCY = 'SET_CURRENCY';
export const SET_LOCALE_CURRENCY = 'SET_LOCALE_CURRENCY';
export const ADD_SKIP_VERSION = 'ADD_SKIP_VERSION';
export const REMOVE_SKIP_VERSION = 'REMOVE_SKIP_VERSION';
export const UPDATE_GESTURE_PASSWORD = 'UPDATE_GESTURE_PASSWORD';
export const UPDATE_ENABLED_TOUCHID = 'UPDATE_ENABLED_TOUCHID';
export const UPDATE_ATTEMPTS = 'UPDATE_ATTEMPTS';
export const UPDATE_PRIVACY_MODE = 'UPDATE_PRIVACY_MODE';
export const SET_PUSH_TOKEN = 'SET_PUSH_TOKEN';
export const SYNC_DEVICE = 'SYNC_DEVICE';
export const UPDATE_AUTH_TOKEN = 'UPDATE_AUTH_TOKEN';
export const UPDATE_AUTH_REFRESH_TOKEN = 'UPDATE_AUTH_REFRESH_TOKEN';
export const UPDATE_AUTH_TOKEN_TIMESTAMP = 'UPDATE_AUTH_TOKEN_TIMESTAMP';
export const UPDATE_FEEDBACK_EMAIL = 'UPDATE_FEEDBACK_EMAIL';
export const UPDATE_LATEST_VERSION = 'UPDATE_LATEST_VERSION';
export const UPDATE_BIOMETRIC_MODE = 'UPDATE_BIOMETRIC_MODE';
export const UPDATE_SENSOR_APPINSTALL = 'UPDATE_SENSOR_APPINSTALL';
export const UPDATE_IS_NEW_INSTALLED = 'UPDATE_IS_NEW_INSTALLED';
export const UPDATE_USED_VERSIONS = 'UPDATE_USED_VERSIONS';

/**
 * The locale and its texts travel in separate actions, and neither creator fills in the other.
 */
export const setLocale = (locale: string) => ({ type: SET_LOCALE, locale });
export const setTranslation = (translation: Record<string, string>) => ({
  type: SET_TRANSLATION,
  translation,
});
export const setDistributionInfo = (distributionInfo: DistributionInfo) => ({
  type: SET_DISTRIBUTION_INFO,
  distributionInfo,
});
export const setCurrency = (currency: string) => ({ type: SET_CURRENCY, currency });

/**
 * Both carry a single version, not the whole list of skipped ones.
 */
export const addSkipVersion = (version: string) => ({ type: ADD_SKIP_VERSION, version });
export const removeSkipVersion = (version: string) => ({ type: REMOVE_SKIP_VERSION, version });

export const updateEnabledTouchID = (enabled: boolean) => ({ type: UPDATE_ENABLED_TOUCHID, enabled });
/**
 * The number is passed on as given, with nothing added: `updateAttempts(3)` gives `{ type:
 * 'UPDATE_ATTEMPTS', attempts: 3 }`.
 */
export const updateAttempts = (attempts: number) => ({ type: UPDATE_ATTEMPTS, attempts });
export const setPrivacyMode = (privacyMode: boolean) => ({ type: UPDATE_PRIVACY_MODE, privacyMode });

/**
 * Taking the type from `DeviceState` keeps the argument in step with the state, including whatever
 * empty values it allows.
 */
export const setPushToken = (pushToken: DeviceState['pushToken']) => ({ type: SET_PUSH_TOKEN, pushToken });
export const updateAuthToken = (authToken: DeviceState['authToken']) => ({
  type: UPDATE_AUTH_TOKEN,
  authToken,
});
/**
 * The caller supplies the time; the clock isn't read here. Token and time are two actions, so
 * between their dispatches a subscriber can see one new and the other old.
 */
export const updateAuthTokenTimestamp = (timestamp: DeviceState['authTokenTimestamp']) => ({
  type: UPDATE_AUTH_TOKEN_TIMESTAMP,
  timestamp,
});

export const updateFeedbackEmail = (email: string) => ({ type: UPDATE_FEEDBACK_EMAIL, email });
export const updateLatestVersion = (latest: LatestVersion) => ({ type: UPDATE_LATEST_VERSION, latest });
export const updateBiometricMode = (mode: DeviceState['biometricMode']) => ({
  type: UPDATE_BIOMETRIC_MODE,
  mode,
});
export const updateSensorAppInstall = (sensorAppInstalled: boolean) => ({
  type: UPDATE_SENSOR_APPINSTALL,
  sensorAppInstalled,
});
export const updateIsNewInstalled = (isNewInstalled: boolean) => ({
  type: UPDATE_IS_NEW_INSTALLED,
  isNewInstalled,
});
/**
 * Takes one version in spite of the plural name.
 */
export const updateUsedVersions = (version: string) => ({ type: UPDATE_USED_VERSIONS, version });
