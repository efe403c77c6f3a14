import { isPolkadotAddress } from '@/base/addresses/addresses';
import { is } from '@/base/is';
import { type CallPayload, pickPayload } from '@/chains/substrate/payload';
import { toFields } from '@/features/Dapp/bridge/payload';
import type { RequestingDApp, SignRequest } from '@/features/Dapp/flows/DAppFlowBase';
import { type TransactionParams, toSubstrateParams } from '@/wallet/signRequest/signParams';

const TEXTS = ['address', 'blockHash', 'genesisHash', 'era', 'method'];
const COUNTS = ['nonce', 'specVersion', 'transactionVersion'];

const isCall = (fields: object): fields is CallPayload => {
  const call: Record<string, unknown> = { ...fields };
  return (
    TEXTS.every((name) => is.string(call[name]) && call[name] !== '') &&
    COUNTS.every((name) => is.string(call[name]) || is.number(call[name]))
  );
};

export async function buildSubstratePayloadRequest(
  payload: unknown,
  dappInfo?: RequestingDApp,
): Promise<SignRequest<TransactionParams<'KUSAMA' | 'POLKADOT'>>> {
  const call = pickPayload(toFields(payload));
  // A payment in place of a call would be signed unseen.
  if (!isCall(call)) throw new Error('no transaction payload');
  const { address: from, method, specVersion } = call;
  const chainType = isPolkadotAddress(from) ? 'POLKADOT' : 'KUSAMA';
  return {
    signParams: toSubstrateParams(chainType, call),
    previewParams: {
      from,
      chainType,
      specVersion,
      method,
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
