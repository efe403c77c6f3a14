/*
 * Reads single values out of the device part of the state. The selectors built by
 * `selectFromDevice` first take the device slice and then pick from it, while
 * `selectCurrencyWithUnit` joins the chosen currency with the list kept in local data. Objects
 * come back by reference, so callers must not change them.
 */
import { selectAvailableCurrencies } from '@/store/localData/globalSelectors';
import { newSelector } from '@/store/selectors';
import type { DeviceState, RootState } from '@/store/state';

const getDevice = ({ device }: RootState) => device;

/**
 * A picker sees only `DeviceState`, and the type of its result becomes that of the selector.
 */
const selectFromDevice = <Value>(select: (device: DeviceState) => Value) => newSelector(getDevice, select);

/**
 * One shared object, because a `{}` written inside the selector would be a new reference at each
 * run and look like a change to subscribers.
 */
const NO_VERSION = {};

export const selectDevice = selectFromDevice((device) => device);
export const selectCurrency = selectFromDevice(({ settings }) => settings.currency);
/**
 * The last function receives the results of the first two. The unit must match exactly; if only
 * EUR is listed, 'XAU' gives `{ unit: 'XAU', symbol: '' }`, so callers can read both fields
 * without a check.
 */
export const selectCurrencyWithUnit = newSelector(
  selectCurrency,
  (state: RootState) => selectAvailableCurrencies(state),
  (currency, available) => available.find(({ unit }) => unit === currency) ?? { unit: currency, symbol: '' },
);
export const selectLocale = selectFromDevice(({ settings }) => settings.locale);
export const selectTranslation = selectFromDevice(({ settings }) => settings.translation);
export const selectDistributionInfo = selectFromDevice(({ settings }) => settings.distributionInfo);
export const selectGesturePassword = selectFromDevice(({ security }) => security.gesturePassword);
export const selectEnabledTouchID = selectFromDevice(({ security }) => security.enabledTouchID);
export const selectAttempts = selectFromDevice(({ security }) => security.attempts);
export const selectPrivacyMode = selectFromDevice(({ privacyMode }) => privacyMode);
export const selectPushToken = selectFromDevice(({ pushToken }) => pushToken);
export const selectAuthToken = selectFromDevice(({ authToken }) => authToken);
export const selectAuthTokenTimestamp = selectFromDevice(({ authTokenTimestamp }) => authTokenTimestamp);
export const selectFeedbackEmail = selectFromDevice(({ feedback }) => feedback.email);
export const selectVersionSkips = selectFromDevice(({ version }) => version.skips);
export const selectLatest = selectFromDevice(({ version }) => version.latest ?? NO_VERSION);
export const selectBiometricMode = selectFromDevice(({ biometricMode }) => biometricMode);
export const selectSensorAppInstall = selectFromDevice(({ sensorAppInstalled }) => sensorAppInstalled);
export const selectIsNewInstalled = selectFromDevice(({ isNewInstalled }) => isNewInstalled);
export const selectUsedVersions = selectFromDevice(({ usedVersions }) => usedVersions);
