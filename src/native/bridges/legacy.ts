import { nativeModule } from '@/native';
import type { NativeParts } from '@/native/types';

type NativeBridge = NativeParts['WalletAPI'];

export interface SignedTransaction {
  /** The raw transaction in hexadecimal; for Cosmos the signature in base64. */
  sign: string;
  hash?: string;
}

/** The bridge with its signing operations as the chains call them, each with the request of its own. */
export interface WalletBridge extends Omit<NativeBridge, 'signTransaction' | 'getPublicKey'> {
  /** For EOS a list of signature sets. */
  signTransaction(request: object): Promise<SignedTransaction>;
  getPublicKey(request: { id?: string; address?: string }): Promise<string>;
}

/** The older key store: Bitcoin, Ethereum, EOS and Cosmos wallets. */
export const walletAPI = new Proxy({} as WalletBridge, {
  get: (_target, operation) => Reflect.get(nativeModule('WalletAPI'), operation),
});

/** The older key store as the keeper of identities, wallets and derived keys. */
export const legacyKeyStore = walletAPI;
