import type { Ref } from 'react';
import type { TextInput } from 'react-native';
import type { ChainId } from '@/base/caip2';
import type { NetworkRecord } from '@/store/models/types';

/** Committed in place of an address that the backend has blocked. */
export const BLOCKED_ADDRESS = 'BLOCKED_ADDRESS';

export interface PayeeAddressInputProps {
  /** The text field, to focus it. */
  ref?: Ref<TextInput>;
  /** Gets an address, `BLOCKED_ADDRESS`, or the empty text while what is typed means no address yet. */
  handleSetPayeeAddress: (address: string) => void;
  handleAddressFocus: () => void;
  handleAddressBlur?: () => void;
  /** Gets once, at the start, the function that fills the field with an address. */
  setShortcutFn: (fillIn: (address: string) => void) => void;
  chainId?: ChainId;
  network?: NetworkRecord;
}

/** Who else than the wallet itself receives the bought tokens. */
export function PayeeAddressInput(_props: PayeeAddressInputProps) {
  return null;
}
