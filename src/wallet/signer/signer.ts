import { chainTypes, isOldTcChain } from '@/base/chainTypes';
import type { KeyStoreParams } from '@/native/bridges/kpx';
import { getAccountPath } from '@/store/wallets/paths';
import { signTx, signTxWithTorvi } from './cosmos';
import { formatHWSignPreviewParams } from './deviceTexts';
import { checkReturnedCoins } from './returnedCoins';
import { checkScannedTransaction } from './scannedTransaction';
import type { SealedMessageOf, SealedOf, SealedTransactionOf } from './sealed';
import {
  type Authentication,
  formatHWSignMsgInput,
  formatHWSignTxInput,
  formatSignParams,
} from './signInput';
import { olderKeyStore, signMessage, signTransaction, signWithKeyStore } from './signingCalls';

/** The signature as the chain's sender takes it; its shape is the chain's own. */
export type Signature = unknown;

/** One shape for what the key store answers for the several chains. */
function toSignature(answer: object): { hash?: string; sign: unknown } {
  const { txHash, cid, witnesses, signatures, signature } = answer as {
    txHash?: string;
    cid?: string;
    witnesses?: string[];
    signatures?: string[];
    signature?: unknown;
  };
  const hash = txHash ?? cid;
  return { ...(hash !== undefined && { hash }), sign: witnesses ?? signatures?.[0] ?? signature };
}

async function signChainTransaction(
  sealed: SealedTransactionOf,
  authentication: Authentication,
): Promise<Signature> {
  if (sealed.chainType === 'COSMOS') return signTx(sealed, authentication);
  const input = formatSignParams(sealed, authentication);
  if (isOldTcChain(sealed.chainType)) return olderKeyStore.signTransaction(input);
  const answer = await signWithKeyStore('sign_tx', input as KeyStoreParams<'sign_tx'>);
  return sealed.chainType === 'TEZOS' ? answer : toSignature(answer);
}

async function signChainMessage(sealed: SealedMessageOf, authentication: Authentication): Promise<Signature> {
  const input = formatSignParams(sealed, authentication);
  const request = input as Parameters<typeof olderKeyStore.eosEcSign>[0];
  if (sealed.kind === 'proof') return { sign: await olderKeyStore.sign(request) };
  switch (sealed.chainType) {
    case 'ETHEREUM':
      return {
        sign:
          sealed.kind === 'typedData'
            ? await olderKeyStore.sign({ ...request, isHex: true })
            : await olderKeyStore.personalSign(request),
      };
    case 'EOS':
      return { sign: await olderKeyStore.eosEcSign(request) };
    case 'TRON':
      return toSignature(await signWithKeyStore('tron_sign_msg', input as KeyStoreParams<'tron_sign_msg'>));
  }
}

/** Signs what has been sealed with a key that the phone holds. */
export const signByMode = async (sealed: SealedOf, authentication: Authentication): Promise<Signature> =>
  sealed.kind === 'transaction'
    ? signChainTransaction(sealed, authentication)
    : signChainMessage(sealed, authentication);

/** Where the hardware wallet finds the account. */
export interface DevicePlace {
  path: string;
  network?: string;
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
export async function signHW(sealed: SealedOf, { path, network }: DevicePlace): Promise<Signature> {
  const { chainType } = sealed;
  const texts = await formatHWSignPreviewParams(sealed);
  if (sealed.kind === 'proof') throw new Error('unrecognized sign mode');
  if (sealed.kind !== 'transaction') {
    return signMessage({ ...texts, chainType, path, network, input: formatHWSignMsgInput(sealed) });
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
