import type { TronTransaction } from '@/chains/providers/tronTransactions';
import { toFields, toOptionalText } from '@/features/Dapp/bridge/payload';
import type { RequestingDApp, SignRequest } from '@/features/Dapp/flows/DAppFlowBase';
import type { MessageParams, TransactionParams } from '@/wallet/signRequest/signParams';
import type { PreviewParams, SignFlowOptions } from '@/wallet/signRequest/signRequest';

export type TronMessage = SignRequest<MessageParams<'TRON'>>;
export type TronAction = SignRequest<TransactionParams<'TRON'>>;

/** Whether its bytes say the same, is up to the action. */
const isTransaction = (tx: unknown): tx is TronTransaction =>
  Array.isArray(toFields(toFields(tx).raw_data).contract);

/** A text is a message, a record a transaction. */
export function buildTronRequest(payload: unknown, dappInfo?: RequestingDApp): TronMessage | TronAction {
  const { tx, from: sender, useTronHeader } = toFields(payload);
  if (!tx) throw new Error('no transaction payload');
  const from = toOptionalText(sender);
  const place = { chainType: 'TRON', address: from } as const;
  const previewParams: PreviewParams = { from, noLocalTx: true, ...dappInfo };
  const options: SignFlowOptions = { skipValidFields: ['to', 'amount'], throwError: true };
  if (typeof tx === 'string') {
    return {
      signParams: { ...place, message: tx, useTronHeader: Boolean(useTronHeader) },
      previewParams,
      options: { ...options, previewType: 'PreviewTronMsg' },
    };
  }
  if (!isTransaction(tx)) throw new Error('invalid tron.sendTransaction payload');
  return {
    signParams: { ...place, rawTx: tx },
    previewParams,
    options: { ...options, previewType: 'PreviewTronAction' },
  };
}
