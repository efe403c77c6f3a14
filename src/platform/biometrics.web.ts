import type { BiometricMode } from './biometricsTypes';

/** A page can't tie a key to the device's sensor: whoever copies the browser's profile could read it. */
export const getBiometricMode = async (): Promise<BiometricMode> => 'none';
