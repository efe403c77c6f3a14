/*
 * Translates the device's biometric abilities and prompt results into the app's own names. Both
 * the check and the prompt ask for the strong level, so a mode other than 'none' means that an
 * enrolled sensor can satisfy the prompt.
 */
import {
  AuthenticationType,
  authenticateAsync,
  cancelAuthenticate,
  getEnrolledLevelAsync,
  type LocalAuthenticationError,
  SecurityLevel,
  supportedAuthenticationTypesAsync,
} from 'expo-local-authentication';
import { Platform } from 'react-native';
import { type BiometricFailure, type BiometricMode, makeBiometricError } from './biometricsTypes';

/** The secure store refuses weaker kinds, such as a face known from a flat picture. */
export async function getBiometricMode(): Promise<BiometricMode> {
  if ((await getEnrolledLevelAsync()) !== SecurityLevel.BIOMETRIC_STRONG) return 'none';
  const types = await supportedAuthenticationTypesAsync();
  if (types.length === 0) return 'none';
  // Outside iOS the kinds aren't told apart: a strong face sensor is reported as 'fingerprint'
  // too.
  if (Platform.OS !== 'ios') return 'fingerprint';
  return types.includes(AuthenticationType.FACIAL_RECOGNITION) ? 'faceID' : 'touchID';
}

/**
 * Several system errors share one app failure, such as timeout and lockout; those not listed
 * become 'Unknown' below.
 */
const failures: Partial<Record<LocalAuthenticationError, BiometricFailure>> = {
  user_cancel: 'UserCancel',
  user_fallback: 'UserFallback',
  system_cancel: 'SystemCancel',
  app_cancel: 'SystemCancel',
  authentication_failed: 'AuthenticationFailed',
  timeout: 'AuthenticationFailed',
  lockout: 'AuthenticationFailed',
  not_available: 'FingerprintScannerNotAvailable',
  not_enrolled: 'FingerprintScannerNotEnrolled',
  passcode_not_set: 'PasscodeNotSet',
};

/** Shows the device's prompt, without its passcode as a way around. */
export async function authenticateBiometrically(promptMessage: string, cancelLabel: string): Promise<void> {
  const result = await authenticateAsync({
    promptMessage,
    cancelLabel,
    disableDeviceFallback: true,
    fallbackLabel: '',
    biometricsSecurityLevel: 'strong',
  });
  // The prompt reports failure in its result, so it is turned into a rejection here; the system's
  // own code goes along as the second argument.
  if (!result.success) throw makeBiometricError(failures[result.error] ?? 'Unknown', result.error);
}

/** Takes the prompt away; iOS does so by itself. */
export async function cancelBiometricPrompt(): Promise<void> {
  if (Platform.OS === 'android') await cancelAuthenticate();
}
