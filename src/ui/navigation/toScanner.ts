import type { ChainType } from '@/base/chainTypes';
import { messageOf } from '@/base/text';
import { t, tt } from '@/i18n/translate';
import { getCameraPermission, requestCameraPermission } from '@/platform/camera';
import type { WalletRecord } from '@/store/models/types';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';

export interface ScannerParams {
  /** "callback" hands the text to `scanCallback`; otherwise the scanner itself finds out what to do with it. */
  type?: 'callback' | (string & {});
  /** Closes the scanner when the text serves; the message of an error that it throws is shown. */
  scanCallback?: (text: string) => unknown;
  /** Takes the place of going back. */
  scanCancel?: () => void;
  /** Where the scanner was opened, for analytics. */
  from?: string;
  selectedWallet?: WalletRecord;
  chainType?: ChainType;
  routeType?: string;
}

const OPENING_DELAY = 100;

/** Fails with the text for the user when the camera may not be used. */
export async function handlePermission(): Promise<void> {
  const isGranted =
    (await getCameraPermission()) === 'granted' || (await requestCameraPermission()) === 'granted';
  if (!isGranted) throw new Error(t('permission_message'));
}

/** Opens the QR scanner once the camera may be used. */
export async function toScanner(params: ScannerParams = {}): Promise<void> {
  try {
    await handlePermission();
    // Throttled, it would keep a code that is read at once from opening its screen.
    const open = () => NavigationService.navigateWithoutThrottle({ screen: 'Scanner', passProps: params });
    setTimeout(open, OPENING_DELAY);
  } catch (error) {
    showAlert('', tt(messageOf(error)));
  }
}
