import type { BiometricMode } from './biometricsTypes';

// A dialog of the browser stands in for the sensor.
export const getBiometricMode = async (): Promise<BiometricMode> =>
  typeof globalThis.confirm === 'function' ? 'fingerprint' : 'none';

/** Rejects with "biometrics_cancel" when the user refuses. */
export async function authenticate(prompt: string): Promise<void> {
  if (!globalThis.confirm?.(prompt)) throw new Error('biometrics_cancel');
}
