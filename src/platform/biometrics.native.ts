import {
  AuthenticationType,
  authenticateAsync,
  getEnrolledLevelAsync,
  type LocalAuthenticationError,
  SecurityLevel,
  supportedAuthenticationTypesAsync,
} from 'expo-local-authentication';
import { Platform } from 'react-native';
import type { BiometricMode } from './biometricsTypes';

/** The secure store refuses weaker kinds, such as a face known from a flat picture. */
export async function getBiometricMode(): Promise<BiometricMode> {
  if ((await getEnrolledLevelAsync()) !== SecurityLevel.BIOMETRIC_STRONG) return 'none';
  const types = await supportedAuthenticationTypesAsync();
  if (types.length === 0) return 'none';
  if (Platform.OS !== 'ios') return 'fingerprint';
  return types.includes(AuthenticationType.FACIAL_RECOGNITION) ? 'faceID' : 'touchID';
}

const failures: Partial<Record<LocalAuthenticationError, string>> = {
  authentication_failed: 'biometrics_auth_failed',
  lockout: 'biometrics_auth_failed',
  timeout: 'biometrics_timeout',
  user_fallback: 'biometrics_password',
};

/** Rejects with "biometrics_cancel" when the user refuses. */
export async function authenticate(prompt: string): Promise<void> {
  const result = await authenticateAsync({ promptMessage: prompt, disableDeviceFallback: true });
  if (!result.success) throw new Error(failures[result.error] ?? 'biometrics_cancel');
}
