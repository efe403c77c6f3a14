/*
 * Signs the Keccak-256 hash of an already encoded EIP-712 message with the account of a wallet
 * record. A Torvi wallet goes to signHW with its derivation path and network, and any other wallet
 * goes to signByMode with the password or derived key. Both results are read through `sign`, so
 * callers need not know which way was taken.
 */
import { keccak256 } from 'ethers/crypto';
import { addHexPrefix } from '@/base/format/numbers';
import type { WalletRecord } from '@/store/models/types';
import { getHWPath, getNetwork } from '@/store/wallets/derivations';
import type { SegWit } from '@/store/wallets/paths';
import { isTorviWallet } from '@/store/wallets/sources';
import { signByMode, signHW } from '@/wallet/signer/signer';
import { type PreviewParams, signModes } from '@/wallet/signRequest/signRequest';
import type { Secrets } from './types';

/** Where the hardware wallet finds the account. */
export const getDevicePlace = ({ chainType, segWit }: WalletRecord) => ({
  path: getHWPath({ chainType, segWit: segWit as SegWit | undefined }),
  network: getNetwork(chainType),
});

interface TypedDataRequest extends Secrets {
  wallet: WalletRecord;
  /** The encoded message. Its hash is what is signed. */
  eip712HashHex: string;
}

/** Resolves with r, s and v. */
export async function signTypedDataAsync(
  { wallet, eip712HashHex, password, derivedKey }: TypedDataRequest,
  previewParams: PreviewParams = {},
): Promise<string> {
  const { address, fileId: id, chainType } = wallet;
  // The hash is made here, so callers must pass the whole encoded message, not its digest. `isHex`
  // marks the data as bytes in hex, not as text.
  const message = { from: address.toLowerCase(), id, data: keccak256(eip712HashHex), isHex: true, chainType };
  const mode = signModes.onlinePersonalSign;
  const options = { signMethod: 'eth_signTypedData', throwError: true };
  // The hardware branch gets no password or derived key.
  const { sign } = (await (isTorviWallet(wallet.source)
    ? signHW(mode, { ...message, ...getDevicePlace(wallet) }, previewParams, options)
    : signByMode(mode, { ...message, password, derivedKey }, previewParams, [], options))) as {
    sign: string;
  };
  return addHexPrefix(sign);
}
