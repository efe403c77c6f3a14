import {
  AuthenticationType,
  getEnrolledLevelAsync,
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
