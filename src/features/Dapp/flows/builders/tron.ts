import { toFields, toOptionalText } from '@/features/Dapp/bridge/payload';
import type { RequestingDApp, SignRequest } from '@/features/Dapp/flows/DAppFlowBase';
import type { SignParams } from '@/wallet/signRequest/signRequest';

/** A text is a message, a record a transaction. */
export function buildTronRequest(payload: unknown, dappInfo?: RequestingDApp): SignRequest {
  const { tx, from, useTronHeader } = toFields(payload);
  if (!tx) throw new Error('no transaction payload');
  const makeRequest = (previewType: string, signed: object): SignRequest => ({
    signParams: { chainType: 'TRON', address: from, ...signed } as SignParams,
    previewParams: { from: toOptionalText(from), noLocalTx: true, ...dappInfo },
    options: { skipValidFields: ['to', 'amount'], previewType, throwError: true },
  });
  if (typeof tx === 'string') return makeRequest('PreviewTronMsg', { message: tx, useTronHeader });
  const { contract } = toFields(toFields(tx).raw_data);
  if (!Array.isArray(contract)) throw new Error('invalid tron.sendTransaction payload');
  return makeRequest('PreviewTronAction', { rawTx: tx });
}
