/*
 * Signs the hash of an encoded typed message with whichever signer the wallet uses. The message is
 * hashed and sealed first, and the sealed form then goes either to the hardware wallet or to the
 * signer that takes the password. Both ways end in one hex string with a prefix, so callers need
 * not know which was taken.
 */
import { keccak256 } from 'ethers/crypto';
import { addHexPrefix } from '@/base/format/numbers';
import type { WalletRecord } from '@/store/models/types';
import { getHWPath, getNetwork } from '@/store/wallets/derivations';
import type { SegWit } from '@/store/wallets/paths';
import { isTorviWallet } from '@/store/wallets/sources';
import { sealMessage } from '@/wallet/signer/seal';
import { signByMode, signHW } from '@/wallet/signer/signer';
import type { Secrets } from './types';

/** Where the hardware wallet finds the account. */
export const getDevicePlace = ({ chainType, segWit }: WalletRecord) => ({
  path: String(getHWPath({ chainType, segWit: segWit as SegWit | undefined })),
  network: getNetwork(chainType),
});

interface TypedDataMessage {
  wallet: WalletRecord;
  /** The encoded message. Its hash is what is signed. */
  eip712HashHex: string;
  /** What it says, as JSON. */
  typedData?: string;
}

/**
 * Hashes the encoded message here, so callers must pass the full encoding and not a hash they have
 * already made of it.
 */
export const sealTypedData = ({ wallet, eip712HashHex, typedData }: TypedDataMessage) =>
  sealMessage(
    {
      chainType: 'ETHEREUM',
      address: wallet.address,
      fileId: wallet.fileId,
      data: keccak256(eip712HashHex),
      isHex: true,
      typedData,
    },
    'typedData',
  );

/** Resolves with r, s and v. */
export async function signTypedDataAsync({
  password,
  derivedKey,
  ...message
}: TypedDataMessage & Secrets): Promise<string> {
  const { wallet } = message;
  // The password and derived key were split off in the parameter list, so the sealed message holds
  // neither.
  const sealed = sealTypedData(message);
  // A hardware wallet gets the account's path and network in place of the password, which is not
  // used on that branch.
  const { sign } = (await (isTorviWallet(wallet.source)
    ? signHW(sealed, getDevicePlace(wallet))
    : signByMode(sealed, { password, derivedKey }))) as { sign: string };
  return addHexPrefix(sign);
}
