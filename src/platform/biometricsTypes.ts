export type BiometricMode = 'faceID' | 'touchID' | 'fingerprint' | 'none';

/** Why the device's biometric prompt ended without success. */
export type BiometricFailure =
  | 'UserCancel'
  | 'UserFallback'
  | 'SystemCancel'
  | 'AuthenticationFailed'
  | 'FingerprintScannerNotSupported'
  | 'FingerprintScannerNotAvailable'
  | 'FingerprintScannerNotEnrolled'
  | 'PasscodeNotSet'
  | 'Unknown';

/** An error whose name tells the kind. */
export function makeBiometricError(kind: BiometricFailure, message: string = kind): Error {
  const error = new Error(message);
  error.name = kind;
  return error;
}
