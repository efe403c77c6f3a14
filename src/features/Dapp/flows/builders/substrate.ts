import { isPolkadotAddress } from '@/base/addresses/addresses';
import { is } from '@/base/is';
import { pickPayload } from '@/chains/substrate/payload';
import { toFields, toOptionalText } from '@/features/Dapp/bridge/payload';
import type { RequestingDApp, SignRequest } from '@/features/Dapp/flows/DAppFlowBase';
import type { SignParams } from '@/wallet/signRequest/signRequest';

export async function buildSubstratePayloadRequest(
  payload: unknown,
  dappInfo?: RequestingDApp,
): Promise<SignRequest> {
  if (!payload) throw new Error('no transaction payload');
  // A page names the call itself; a payment in its place would be signed unseen.
  const { to: _to, amount: _amount, ...call } = toFields(payload);
  const { address: from, method, specVersion } = call;
  if (!is.string(method) || !method) throw new Error('no transaction payload');
  const chainType = isPolkadotAddress(from) ? 'POLKADOT' : 'KUSAMA';
  return {
    signParams: { ...pickPayload(call), chainType } as SignParams,
    previewParams: {
      ...{ chainType, specVersion, method },
      from: toOptionalText(from),
      noLocalTx: true,
      ...dappInfo,
    },
    options: {
      skipValidFields: ['to', 'amount', 'substrateBalance'],
      previewType: 'PreviewSubstrateSignPayload',
      throwError: true,
    },
  };
}
