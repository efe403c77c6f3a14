import type { WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { updateWallet } from '@/store/wallets/walletActions';

/** Notes that the user has been through a signing sheet of this wallet, where biometric signing is offered. */
export function markBiometryTip(wallet: WalletRecord | null | undefined): void {
  if (!wallet || wallet.biometryAuthTipVisibled) return;
  dispatch(updateWallet({ id: wallet.id, biometryAuthTipVisibled: true }));
}
