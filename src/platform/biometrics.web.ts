import { type BiometricMode, makeBiometricError } from './biometricsTypes';

/** A page can't tie a key to the device's sensor: whoever copies the browser's profile could read it. */
export const getBiometricMode = async (): Promise<BiometricMode> => 'none';

export async function authenticateBiometrically(_promptMessage: string, _cancelLabel: string): Promise<void> {
  throw makeBiometricError('FingerprintScannerNotSupported');
}

export const cancelBiometricPrompt = async (): Promise<void> => {};
