import { nativeModule } from '@/native';
import type { NativeParts } from '@/native/types';

type NativeBridge = NativeParts['WalletAPI'];

/** What signs: only the signer calls it. */
export type SigningOperation = 'signTransaction' | 'personalSign' | 'sign' | 'eosEcSign';

export interface WalletBridge extends Omit<NativeBridge, SigningOperation | 'getPublicKey'> {
  getPublicKey(request: { id?: string; address?: string }): Promise<string>;
}

/** The older key store: Bitcoin, Ethereum, EOS and Cosmos wallets. */
export const walletAPI = new Proxy({} as WalletBridge, {
  get: (_target, operation) => Reflect.get(nativeModule('WalletAPI'), operation),
});

/** The older key store as the keeper of identities, wallets and derived keys. */
export const legacyKeyStore = walletAPI;
