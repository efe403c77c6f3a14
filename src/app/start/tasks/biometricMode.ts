import { printInfo } from '@/app/base/text';
import { updateBiometricMode } from '@/app/store/deviceActions';
import { selectBiometricMode } from '@/app/store/deviceSelectors';
import { dispatch } from '@/app/store/storeAccessor';
import { nativeModule } from '@/native';

/** Learns once which biometric prompt the device has. */
export async function updateMode(): Promise<void> {
  if (selectBiometricMode()) return;
  try {
    dispatch(updateBiometricMode(await nativeModule('WalletAPI').checkBiometricMode()));
  } catch (error) {
    printInfo('biometric mode', error);
  }
}
