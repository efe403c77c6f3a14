import { type CosmosSigned, type CosmosTransaction, makeSignMessage } from '@/chains/cosmos/transactions';
import { walletAPI } from '@/native/bridges/legacy';
import { callHardwareDevice, ZELQMethods } from '@/wallet/hardware/device';
import { signTransaction as signOnDevice } from '@/wallet/hardware/torvi';

export interface CosmosSignParams extends CosmosTransaction {
  /** Of the key store. */
  id: string;
  chainType?: string;
  /** Of the account on a hardware wallet, as the network. */
  path?: string;
  network?: string;
  password?: string;
  derivedKey?: string;
}

function toSigned(
  params: Omit<CosmosSignParams, 'id'>,
  answer: { sign: string },
  pubKey: string,
): CosmosSigned {
  const { password, derivedKey, ...request } = params;
  return { ...request, ...answer, pubKey };
}

/** Signs with a key that the phone holds. */
export async function signTx(params: CosmosSignParams, address: string): Promise<CosmosSigned> {
  const pubKey = await walletAPI.getPublicKey({ ...params, address });
  const data = makeSignMessage({ ...params, pubKey });
  return toSigned(params, await walletAPI.signTransaction({ ...params, data }), pubKey);
}

/** Signs on the hardware wallet, which shows the given texts. */
export async function signTxWithTorvi(
  params: Omit<CosmosSignParams, 'id'>,
  previewParams: object,
): Promise<CosmosSigned> {
  const { chainType, path, network } = params;
  const { pubKey } = await callHardwareDevice(ZELQMethods.GET_PUB_KEY, { chainType, path });
  const input = { data: makeSignMessage({ ...params, pubKey }) };
  return toSigned(params, await signOnDevice({ ...previewParams, chainType, path, network, input }), pubKey);
}
