export type BiometricMode = 'faceID' | 'touchID' | 'fingerprint' | 'none';
