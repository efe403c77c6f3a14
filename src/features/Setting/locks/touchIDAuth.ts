import { is } from '@/base/is';
import { t } from '@/i18n/translate';
import { authenticateBiometrically, cancelBiometricPrompt, getBiometricMode } from '@/platform/biometrics';
import { makeBiometricError } from '@/platform/biometricsTypes';
import { size } from '@/ui/style';

/** iPhones with a notch know their owner's face, all others a finger. */
export const hasFaceRecognition = (): boolean => is.iOS() && size.safeAreaBottomHeight > 0;

/** The device's biometric prompt. Its failures are errors named after their kind. */
export const touchIDAuth = {
  authenticate: (): Promise<void> =>
    authenticateBiometrically(
      t(hasFaceRecognition() ? 'verify_face_to_enable_face_id' : 'verify_fingerprint_to_enable_touch_id'),
      t('cancel'),
    ),

  async isSensorAvailable(): Promise<void> {
    if ((await getBiometricMode()) === 'none') throw makeBiometricError('FingerprintScannerNotAvailable');
  },

  release(): void {
    cancelBiometricPrompt().catch(() => {
      // No prompt was open.
    });
  },
};
