import type { WalletRecord } from '@/store/models/types';
import { isTorviWallet } from '@/store/wallets/sources';

/** How a wallet lets its user confirm. */
export const SafetyMode = { torvi: 'torvi', password: 'password', derivedKey: 'derivedKey' } as const;
export type SafetyMode = keyof typeof SafetyMode;

export function getSafetyMode(
  wallet: Pick<WalletRecord, 'source' | 'enableDK'> | null | undefined,
): SafetyMode {
  if (isTorviWallet(wallet?.source)) return SafetyMode.torvi;
  return wallet?.enableDK ? SafetyMode.derivedKey : SafetyMode.password;
}
