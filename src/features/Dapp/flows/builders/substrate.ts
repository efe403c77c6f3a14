import { isPolkadotAddress } from '@/base/addresses/addresses';
import { is } from '@/base/is';
import { type CallPayload, pickPayload } from '@/chains/substrate/payload';
import { toFields, toOptionalText } from '@/features/Dapp/bridge/payload';
import type { RequestingDApp, SignRequest } from '@/features/Dapp/flows/DAppFlowBase';
import { type TransactionParams, toSubstrateParams } from '@/wallet/signRequest/signParams';

const TEXTS = ['address', 'blockHash', 'genesisHash', 'era', 'method'];
const COUNTS = ['nonce', 'specVersion', 'transactionVersion'];

const isCall = (fields: object): fields is CallPayload => {
  const call: Record<string, unknown> = { ...fields };
  return (
    TEXTS.every((name) => is.string(call[name])) &&
    COUNTS.every((name) => is.string(call[name]) || is.number(call[name]))
  );
};

export async function buildSubstratePayloadRequest(
  payload: unknown,
  dappInfo?: RequestingDApp,
): Promise<SignRequest<TransactionParams<'KUSAMA' | 'POLKADOT'>>> {
  if (!payload) throw new Error('no transaction payload');
  // A page names the call itself; a payment in its place would be signed unseen.
  const { to: _to, amount: _amount, ...call } = toFields(payload);
  const { address: from, method, specVersion } = call;
  if (!is.string(method) || !method) throw new Error('no transaction payload');
  const picked = pickPayload(call);
  if (!isCall(picked)) throw new Error('invalid_tx');
  const chainType = isPolkadotAddress(from) ? 'POLKADOT' : 'KUSAMA';
  return {
    signParams: toSubstrateParams(chainType, picked),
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
