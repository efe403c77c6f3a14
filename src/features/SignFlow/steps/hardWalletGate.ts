import type { ChainType } from '@/base/chainTypes';
import { tt } from '@/i18n/translate';
import type { TorviRecord } from '@/store/state';
import { showAlert } from '@/ui/dialog/showAlert';

export interface HardWalletGate {
  /** True when the paired device is connected and ready for one operation; else it has told the user why not. */
  connectWithCheck: (device: TorviRecord | undefined, chainType: ChainType) => Promise<boolean>;
  alertError: (error: unknown) => void;
}

/** The screens of the hardware wallet put their own gate in here; without them no device can be paired. */
export const hardWalletGate: HardWalletGate = {
  connectWithCheck: () => Promise.reject(new Error('please_connect_torvi_first')),
  alertError: (error) => showAlert(null, tt((error as Error).message)),
};
