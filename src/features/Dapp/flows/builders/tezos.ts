import { is } from '@/base/is';
import { getHeader } from '@/chains/tezos/client';
import { parseBranch } from '@/chains/tezos/parsing';
import { toFields, toOptionalText } from '@/features/Dapp/bridge/payload';
import type { RequestingDApp, SignRequest } from '@/features/Dapp/flows/DAppFlowBase';
import type { SignParams } from '@/wallet/signRequest/signRequest';

/** `input` holds the operations, `operationBytes` what is signed of them. */
export async function buildTezosRequest(payload: unknown, dappInfo?: RequestingDApp): Promise<SignRequest> {
  const { from, messages, messageHeader, input, operationBytes, amount, to, fee } = toFields(payload);
  const { protocol, hash } = await getHeader();
  // The page has named a block in the bytes, and by now there can be a later one.
  const branch = is.string(operationBytes) ? parseBranch(operationBytes) : hash;
  const told = { from: toOptionalText(from), messages, messageHeader };
  return {
    signParams: {
      chainType: 'TEZOS',
      ...told,
      input,
      operationBytes,
      amount,
      to,
      fee,
      protocol,
      branch,
    } as SignParams,
    previewParams: { ...told, noLocalTx: true, ...dappInfo },
    options: { skipValidFields: ['to', 'amount'], previewType: 'PreviewTezos', throwError: true },
  };
}
