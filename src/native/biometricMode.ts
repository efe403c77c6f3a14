/*
 * Asks the native wallet module for the biometric mode and stores it, unless one is stored
 * already. A failure is only logged, so a later call tries again.
 */
import { printInfo } from '@/base/text';
import { nativeModule } from '@/native';
import { updateBiometricMode } from '@/store/deviceActions';
import { selectBiometricMode } from '@/store/deviceSelectors';
import { dispatch } from '@/store/storeAccessor';

/** Learns once which biometric prompt the device has. */
export async function updateMode(): Promise<void> {
  if (selectBiometricMode()) return;
  try {
    dispatch(updateBiometricMode(await nativeModule('WalletAPI').checkBiometricMode()));
  } catch (error) {
    printInfo('biometric mode', error);
  }
}
