import { toFields, toOptionalText } from '@/features/Dapp/bridge/payload';
import type { RequestingDApp, SignRequest } from '@/features/Dapp/flows/DAppFlowBase';
import type { SignParams } from '@/wallet/signRequest/signRequest';

export async function buildCosmosMsgRequest(
  payload: unknown,
  dappInfo?: RequestingDApp,
): Promise<SignRequest> {
  const request = toFields(payload);
  const { from, accountNumber, sequence, chainId, memo, fee, msgs = request.msg } = request;
  return {
    signParams: { chainType: 'COSMOS', chainId, sequence, accountNumber, msgs, memo, fee } as SignParams,
    previewParams: { from: toOptionalText(from), msgs, noLocalTx: true, ...dappInfo },
    options: {
      skipValidFields: ['to', 'amount', 'cosmosFee', 'cosmosBalance', 'cosmosBalanceAndFee'],
      previewType: 'PreviewCosmosMsg',
      throwError: true,
    },
  };
}
