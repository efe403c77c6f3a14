import { chainTypes } from '@/base/chainTypes';
import type { Numeric } from '@/base/math';
import { getAccountPath } from '@/store/wallets/paths';
import { signTxWithTorvi } from './cosmos';
import { formatHWSignMsgInput, formatHWSignTxInput } from './deviceInputs';
import { formatHWSignPreviewParams } from './deviceTexts';
import { signChainMessage, signChainTransaction } from './phoneKeys';
import { checkReturnedCoins } from './returnedCoins';
import { checkScannedTransaction } from './scannedTransaction';
import type { SealedOf, SealedTransactionOf, Signature } from './sealed';
import type { Authentication } from './signInput';
import { signMessage, signTransaction } from './signingCalls';

/** Signs what has been sealed with a key that the phone holds. */
export const signByMode = async (sealed: SealedOf, authentication: Authentication): Promise<Signature> =>
  sealed.kind === 'transaction'
    ? signChainTransaction(sealed, authentication)
    : signChainMessage(sealed, authentication);

/** Where the hardware wallet finds the account. */
export interface DevicePlace {
  path: string;
  network?: string;
  /** The whole fee as the sheet shows it, in base units. */
  shownFee?: Numeric;
}

/** Chains whose keys the hardware wallet derives from the account itself. */
const accountChains: string[] = [chainTypes.BITCOIN, chainTypes.BITCOINCASH, chainTypes.LITECOIN];

/** Where the device writes the transaction itself, that must be the sealed one. On other chains the phone's own bytes are sent. */
function checkReturned(sealed: SealedTransactionOf, signed: string, network?: string): void {
  switch (sealed.chainType) {
    case 'ETHEREUM':
      checkScannedTransaction(signed, sealed, sealed.request.address);
      break;
    case 'BITCOIN':
    case 'LITECOIN':
    case 'BITCOINCASH':
      checkReturnedCoins(sealed, signed, network);
  }
}

/** Signs the same on the hardware wallet, where the user confirms. */
export async function signHW(sealed: SealedOf, { path, network, shownFee }: DevicePlace): Promise<Signature> {
  const { chainType } = sealed;
  const texts = await formatHWSignPreviewParams(sealed, shownFee);
  if (sealed.kind === 'proof') throw new Error('unrecognized sign mode');
  if (sealed.kind !== 'transaction') {
    const input = formatHWSignMsgInput(sealed);
    return signMessage({ ...texts, chainType: sealed.chainType, path, network, input });
  }
  if (sealed.chainType === 'COSMOS') return signTxWithTorvi(sealed, { path, network }, texts);
  const signature = await signTransaction({
    ...texts,
    chainType,
    path: accountChains.includes(chainType) ? getAccountPath(path) : path,
    network,
    input: formatHWSignTxInput(sealed, texts),
  });
  checkReturned(sealed, signature.sign, network);
  return signature;
}
