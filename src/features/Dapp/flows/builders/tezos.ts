import { is } from '@/base/is';
import { getDelegationFromOperations, getTransactionFromOperations } from '@/chains/tezos/calculation';
import { getHeader } from '@/chains/tezos/client';
import type { TezosOperation } from '@/chains/tezos/operations';
import { parseBranch } from '@/chains/tezos/parsing';
import { toFields, toOptionalText, toText } from '@/features/Dapp/bridge/payload';
import type { RequestingDApp, SignRequest } from '@/features/Dapp/flows/DAppFlowBase';
import type { TransactionParams } from '@/wallet/signRequest/signParams';

const isOperation = (value: unknown): value is TezosOperation => is.string(toFields(value).kind);

/** `input` holds the operations, `operationBytes` what is signed of them. */
export async function buildTezosRequest(
  payload: unknown,
  dappInfo?: RequestingDApp,
): Promise<SignRequest<TransactionParams<'TEZOS'>>> {
  const { from, messages, messageHeader, input, operationBytes, amount, to, fee } = toFields(payload);
  const operations = Array.isArray(input) ? input.filter(isOperation) : [];
  // Nothing else can be sent once it is signed.
  const isSendable = getDelegationFromOperations(operations) ?? getTransactionFromOperations(operations);
  if (!isSendable) throw new Error('invalid_tx');
  const { protocol, hash } = await getHeader();
  // The page has named a block in the bytes, and by now there can be a later one.
  const branch = is.string(operationBytes) ? parseBranch(operationBytes) : hash;
  const told = { from: toOptionalText(from), messages, messageHeader };
  return {
    signParams: {
      chainType: 'TEZOS',
      ...told,
      input: operations,
      operationBytes: toText(operationBytes),
      amount: toOptionalText(amount),
      to: toOptionalText(to),
      fee: toOptionalText(fee),
      protocol,
      branch,
    },
    previewParams: { ...told, noLocalTx: true, ...dappInfo },
    options: { skipValidFields: ['to', 'amount'], previewType: 'PreviewTezos', throwError: true },
  };
}
