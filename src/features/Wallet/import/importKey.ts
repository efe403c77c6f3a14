import { type ChainType, isOldTcChain } from '@/base/chainTypes';
import type { NewWallet } from '@/store/wallets/walletActions';
import * as newer from './newerKeyStore';
import * as older from './olderKeyStore';

export interface ImportOrder {
  chainType: ChainType;
  password: string;
  passwordHint: string;
}

interface AddressChoice {
  /** The address type of Bitcoin; the other chains have one only. */
  isP2WPKH: boolean;
}

export interface MnemonicOrder extends ImportOrder, AddressChoice {
  mnemonic: string;
  path: string;
}

export interface PrivateKeyOrder extends ImportOrder, AddressChoice {
  privateKey: string;
}

export interface KeystoreOrder extends ImportOrder {
  /** The text of a file, which the password opens. */
  keystore: string;
}

/**
 * An import gives the wallet that is to be recorded, or nothing when the user knows why there is none. It
 * calls `onStart` once no question is open any more.
 */
type Import<Order> = (order: Order, onStart: () => void) => Promise<NewWallet | undefined>;

const storeOf = ({ chainType }: ImportOrder) => (isOldTcChain(chainType) ? older : newer);

export const importMnemonic: Import<MnemonicOrder> = (order, onStart) =>
  storeOf(order).importMnemonic(order, onStart);

export const importPrivateKey: Import<PrivateKeyOrder> = (order, onStart) =>
  storeOf(order).importPrivateKey(order, onStart);

export const importKeystore: Import<KeystoreOrder> = (order, onStart) =>
  storeOf(order).importKeystore(order, onStart);
