import { type CosmosSigned, makeSignMessage } from '@/chains/cosmos/transactions';
import { walletAPI } from '@/native/bridges/legacy';
import { callHardwareDevice, ZELQMethods } from '@/wallet/hardware/device';
import type { HWDisplayTexts } from './deviceTexts';
import type { SealedTransactionOf } from './sealed';
import { olderKeyStore, signTransaction as signOnDevice } from './signingCalls';

type Sealed = SealedTransactionOf<'COSMOS'>;

const toSigned = ({ input }: Sealed, { sign }: { sign: string }, pubKey: string): CosmosSigned => ({
  ...input,
  sign,
  pubKey,
});

/** Signs with a key that the phone holds. */
export async function signTx(
  sealed: Sealed,
  authentication: { password?: string; derivedKey?: string },
): Promise<CosmosSigned> {
  const { input, chainType, request } = sealed;
  const { fileId: id = '', address } = request;
  const pubKey = await walletAPI.getPublicKey({ id, address });
  const data = makeSignMessage({ ...input, pubKey });
  const signed = await olderKeyStore.signTransaction({ ...authentication, id, chainType, data });
  return toSigned(sealed, signed, pubKey);
}

/** Signs on the hardware wallet, which shows the given texts. */
export async function signTxWithTorvi(
  sealed: Sealed,
  { path, network }: { path: string; network?: string },
  texts: HWDisplayTexts,
): Promise<CosmosSigned> {
  const { chainType } = sealed;
  const { pubKey } = await callHardwareDevice(ZELQMethods.GET_PUB_KEY, { chainType, path });
  const input = { data: makeSignMessage({ ...sealed.input, pubKey }) };
  return toSigned(sealed, await signOnDevice({ ...texts, chainType, path, network, input }), pubKey);
}
