import { isPolkadotAddress } from '@/base/addresses/addresses';
import { pickPayload } from '@/chains/substrate/payload';
import { toFields } from '@/features/Dapp/bridge/payload';
import type { RequestingDApp, SignRequest } from '@/features/Dapp/flows/DAppFlowBase';
import type { PreviewParams, SignParams } from '@/wallet/signRequest/signRequest';

export async function buildSubstratePayloadRequest(
  payload: unknown,
  dappInfo?: RequestingDApp,
): Promise<SignRequest> {
  if (!payload) throw new Error('no transaction payload');
  const { address: from, method, specVersion } = toFields(payload);
  const chainType = isPolkadotAddress(from) ? 'POLKADOT' : 'KUSAMA';
  return {
    signParams: { ...pickPayload(toFields(payload)), chainType } as SignParams,
    previewParams: { chainType, specVersion, from, method, noLocalTx: true, ...dappInfo } as PreviewParams,
    options: {
      skipValidFields: ['to', 'amount', 'substrateBalance'],
      previewType: 'PreviewSubstrateSignPayload',
      throwError: true,
    },
  };
}
