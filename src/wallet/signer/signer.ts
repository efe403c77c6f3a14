import { type ChainType, chainTypes, isOldTcChain } from '@/base/chainTypes';
import { callKeyStore, type KeyStoreParams } from '@/native/bridges/kpx';
import { walletAPI } from '@/native/bridges/legacy';
import { getAccountPath } from '@/store/wallets/paths';
import { signMessage, signTransaction } from '@/wallet/hardware/torvi';
import {
  type PreviewParams,
  type SignFlowOptions,
  type SignParams,
  signModes,
} from '@/wallet/signRequest/signRequest';
import { type CosmosSignParams, signTx, signTxWithTorvi } from './cosmos';
import {
  formatHWSignMsgInput,
  formatHWSignPreviewParams,
  formatHWSignTxInput,
  formatSignParams,
  isTypedDataMethod,
  validateSignInput,
} from './signInput';

type Options = Pick<SignFlowOptions, 'signMethod'> | null;

/** The signature as the chain's sender takes it; its shape is the chain's own. */
export type Signature = unknown;

const unknownMode = () => Promise.reject({ message: 'unrecognized sign mode' });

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
  chainType: ChainType,
  input: object,
  { from = '' }: PreviewParams,
): Promise<Signature> {
  if (chainType === chainTypes.COSMOS) return signTx(input as CosmosSignParams, from);
  if (isOldTcChain(chainType)) return walletAPI.signTransaction(input);
  const answer = await callKeyStore('sign_tx', input as KeyStoreParams<'sign_tx'>);
  return chainType === chainTypes.TEZOS ? answer : toSignature(answer);
}

type MessageRequest = Parameters<typeof walletAPI.eosEcSign>[0];

async function signChainMessage(
  chainType: ChainType,
  input: object,
  signMethod?: string,
): Promise<Signature> {
  const request = input as MessageRequest;
  switch (chainType) {
    case chainTypes.ETHEREUM:
      return {
        sign: isTypedDataMethod(signMethod)
          ? await walletAPI.sign({ ...request, isHex: true })
          : await walletAPI.personalSign(request),
      };
    case chainTypes.EOS:
      return { sign: await walletAPI.eosEcSign(request) };
    case chainTypes.TRON:
      return toSignature(await callKeyStore('tron_sign_msg', input as KeyStoreParams<'tron_sign_msg'>));
    default:
      return undefined;
  }
}

/** Signs a request that the user has authenticated, with a key that the phone holds. */
export async function signByMode(
  signMode: string,
  signParams: SignParams,
  previewParams: PreviewParams,
  skipValidFields?: string[] | null,
  options?: Options,
): Promise<Signature> {
  const { chainType } = signParams;
  const input = formatSignParams(signMode, signParams);
  try {
    validateSignInput(signMode, signParams, previewParams, skipValidFields);
  } catch (error) {
    return Promise.reject({ message: (error as Error).message });
  }
  switch (signMode) {
    case signModes.onlineSignAddColdWallet:
    case signModes.offlineSignAddColdWallet:
      return { sign: await walletAPI.sign(input as MessageRequest) };
    case signModes.onlineTransaction:
    case signModes.offlineTransaction:
      return signChainTransaction(chainType, input, previewParams);
    case signModes.onlinePersonalSign:
    case signModes.offlinePersonalSign:
      return signChainMessage(chainType, input, options?.signMethod);
    default:
      return unknownMode();
  }
}

/** Chains whose keys the hardware wallet derives from the account itself. */
const accountChains: ChainType[] = [chainTypes.BITCOIN, chainTypes.BITCOINCASH, chainTypes.LITECOIN];

/** Signs on the hardware wallet, where the user confirms. */
export async function signHW(
  signMode: string,
  signParams: SignParams,
  previewParams: PreviewParams,
  options?: Options,
): Promise<Signature> {
  const { chainType } = signParams;
  const path = String(signParams.path);
  const network = signParams.network as string;
  const texts = formatHWSignPreviewParams(signParams, previewParams);

  if (signMode === signModes.onlinePersonalSign) {
    const input = formatHWSignMsgInput(signParams, options?.signMethod);
    return signMessage({ ...texts, chainType, path, network, input });
  }
  if (signMode !== signModes.onlineTransaction) return unknownMode();
  if (chainType === chainTypes.COSMOS)
    return signTxWithTorvi(signParams as Omit<CosmosSignParams, 'id'>, texts);
  return signTransaction({
    ...texts,
    chainType,
    path: accountChains.includes(chainType) ? getAccountPath(path) : path,
    network,
    input: formatHWSignTxInput(signParams, texts),
  });
}
