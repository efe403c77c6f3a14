import { chainTypes, isEthereum } from '@/base/chainTypes';
import { addHexPrefix } from '@/chains/ethereum/callData';
import { nativeModule } from '@/native';
import { callKeyStore, type SigningCall } from '@/native/bridges/kpx';
import type { SigningOperation } from '@/native/bridges/legacy';
import type { NativeParts } from '@/native/types';
import {
  callHardwareDevice,
  type DeviceChain,
  type DeviceMessage,
  type DeviceMessageChain,
  type DeviceSigningCall,
  type DeviceSignRequest,
  type DeviceTransaction,
  ZELQMethods,
} from '@/wallet/hardware/device';

// The only calls that make a signature. The linter lets no other module than the signer's import them.

type OlderKeyStore = NativeParts['WalletAPI'];

/** The older key store: Bitcoin, Ethereum, EOS and Cosmos. */
export const olderKeyStore: Pick<OlderKeyStore, SigningOperation> = {
  signTransaction: (request) => nativeModule('WalletAPI').signTransaction(request),
  personalSign: (request) => nativeModule('WalletAPI').personalSign(request),
  sign: (request) => nativeModule('WalletAPI').sign(request),
  eosEcSign: (request) => nativeModule('WalletAPI').eosEcSign(request),
};

/** The key store of all other chains. Others know it without its signing methods. */
export const signWithKeyStore = callKeyStore as SigningCall;

const signWithDevice = callHardwareDevice as DeviceSigningCall;

interface SignedParts {
  signature?: unknown;
  txHash?: string;
  cid?: string;
  edsig?: string;
  witnesses?: string[];
  transMultiSigns?: { hash: string; signs: string[] }[];
}

function toSignature(chainType: string | undefined, signed: SignedParts): unknown {
  const { signature, txHash, cid, edsig, witnesses, transMultiSigns } = signed;
  switch (chainType) {
    case chainTypes.EOS:
      return transMultiSigns;
    case chainTypes.COSMOS:
      return { sign: signature };
    case chainTypes.FILECOIN:
      return { hash: cid, sign: signature };
    case chainTypes.KUSAMA:
    case chainTypes.POLKADOT:
    case chainTypes.TRON:
      return { hash: null, sign: signature };
    case chainTypes.NERVOS:
      return { hash: txHash, sign: witnesses };
    case chainTypes.TEZOS:
      return { edsig, signature };
    default:
      return { hash: txHash, sign: signature };
  }
}

/** The shape of the answer is the chain's own, as its sender takes it. */
export const signTransaction = async <
  Chain extends DeviceChain,
  Signature = { hash?: string | null; sign: string },
>(
  request: DeviceSignRequest<Chain, DeviceTransaction<Chain>>,
): Promise<Signature> =>
  toSignature(request.chainType, await signWithDevice(ZELQMethods.SIGN_TX, request)) as Signature;

export async function signMessage<Chain extends DeviceMessageChain>(
  request: DeviceSignRequest<Chain, DeviceMessage<Chain>>,
): Promise<{ sign: string }> {
  const { signature } = await signWithDevice(ZELQMethods.SIGN_MESSAGE, request);
  return { sign: isEthereum(request.chainType) ? addHexPrefix(signature) : signature };
}
