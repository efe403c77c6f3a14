/*
 * Holds the settings, security values, version records and tokens of the device. Its actions carry
 * their fields directly on the action instead of under a payload. The nested settings and security
 * groups are changed through two helpers that merge the given fields and keep the siblings.
 * Changing the currency also schedules follow-up work to run once the reducer is done.
 */
import { getVersion } from '@/base/device';
import {
  getDefaultCurrency,
  getDefaultDistributionInfo,
  getDefaultLocale,
  getDefaultTranslation,
} from '@/i18n/locales';
import { runAfterReducer } from '@/store/afterReducer';
import { makeReducer } from '@/store/slices/makeReducer';
import type { DeviceState } from '@/store/state';
import { forgetFiatValues } from '@/store/tokens/fiatValues';

/**
 * Passed to makeReducer as a function, so the locale and app version are read when the slice
 * starts anew rather than when the module loads.
 */
const getInitialState = (): DeviceState => {
  // Translation, distribution info and currency are derived from this one locale, so the defaults
  // agree with each other.
  const locale = getDefaultLocale();
  return {
    settings: {
      locale,
      translation: getDefaultTranslation(locale),
      distributionInfo: getDefaultDistributionInfo(locale),
      currency: getDefaultCurrency(locale),
    },
    security: { enabledTouchID: false, gesturePassword: '', attempts: 0 },
    version: { skips: {}, latest: {} },
    privacyMode: false,
    authToken: null,
    authTokenTimestamp: null,
    pushToken: null,
    feedback: { email: '' },
    biometricMode: null,
    sensorAppInstalled: false,
    isNewInstalled: true,
    usedVersions: [getVersion()],
  };
};

type Settings = DeviceState['settings'];
type Security = DeviceState['security'];

/**
 * Spreading the old settings first lets the given fields win while the others survive.
 */
const setSettings = (state: DeviceState, fields: Partial<Settings>) => ({
  ...state,
  settings: { ...state.settings, ...fields },
});

const setSecurity = (state: DeviceState, fields: Partial<Security>) => ({
  ...state,
  security: { ...state.security, ...fields },
});

export const deviceReducer = makeReducer<DeviceState>(getInitialState, {
  UPDATE_ENABLED_TOUCHID: (state, { enabled }: { enabled: boolean }) =>
    setSecurity(state, { enabledTouchID: enabled }),
  UPDATE_GESTURE_PASSWORD: (state, { password }: { password: string }) =>
    setSecurity(state, { gesturePassword: password }),
  UPDATE_ATTEMPTS: (state, { attempts }: { attempts: number }) => setSecurity(state, { attempts }),

  // Sets the locale alone; translation, distribution info and currency have actions of their own
  // and do not follow it.
  SET_LOCALE: (state, { locale }: Settings) => setSettings(state, { locale }),
  SET_TRANSLATION: (state, { translation }: Settings) => setSettings(state, { translation }),
  SET_DISTRIBUTION_INFO: (state, { distributionInfo }: Settings) => setSettings(state, { distributionInfo }),
  SET_CURRENCY: (state, { currency }: Settings) => {
    // Choosing the current currency again returns the same state and schedules nothing.
    if (state.settings.currency === currency) return state;
    // Redux forbids dispatching while a reducer runs, so the follow-up is handed over here instead
    // of being called directly.
    runAfterReducer(forgetFiatValues);
    return setSettings(state, { currency });
  },

  UPDATE_LATEST_VERSION: (state, { latest }: DeviceState['version']) => ({
    ...state,
    version: { ...state.version, latest },
  }),
  // Skips are keyed by version, so skipping the same version again refreshes its timestamp, in
  // milliseconds, rather than adding a second entry.
  ADD_SKIP_VERSION: (state, { version }: { version: string }) => ({
    ...state,
    version: {
      ...state.version,
      skips: { ...state.version.skips, [version]: { version, lastTimestamp: Date.now() } },
    },
  }),
  REMOVE_SKIP_VERSION: (state, { version }: { version: string }) => {
    // Builds the remaining skips as a new object; a version that was never skipped leaves their
    // content as it was.
    const { [version]: _, ...skips } = state.version.skips;
    return { ...state, version: { ...state.version, skips } };
  },

  UPDATE_PRIVACY_MODE: (state, { privacyMode }: DeviceState) => ({ ...state, privacyMode }),
  SET_PUSH_TOKEN: (state, { pushToken }: DeviceState) => ({ ...state, pushToken }),
  // Leaves authTokenTimestamp alone, which is set by the next action.
  UPDATE_AUTH_TOKEN: (state, { authToken }: DeviceState) => ({ ...state, authToken }),
  UPDATE_AUTH_TOKEN_TIMESTAMP: (state, { timestamp }: { timestamp: number | null }) => ({
    ...state,
    authTokenTimestamp: timestamp,
  }),
  UPDATE_FEEDBACK_EMAIL: (state, { email }: { email: string }) => ({
    ...state,
    feedback: { ...state.feedback, email },
  }),
  UPDATE_BIOMETRIC_MODE: (state, { mode }: { mode: string | null }) => ({ ...state, biometricMode: mode }),
  UPDATE_SENSOR_APPINSTALL: (state, { sensorAppInstalled }: DeviceState) => ({
    ...state,
    sensorAppInstalled,
  }),
  UPDATE_IS_NEW_INSTALLED: (state, { isNewInstalled }: DeviceState) => ({ ...state, isNewInstalled }),
  // Each version is recorded once, in order of first use, and a known version returns the same
  // state object.
  UPDATE_USED_VERSIONS: (state, { version }: { version: string }) =>
    state.usedVersions.includes(version)
      ? state
      : { ...state, usedVersions: [...state.usedVersions, version] },
});
