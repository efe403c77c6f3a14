import type { CosmosFee, CosmosMessage } from '@/chains/cosmos/encoding';
import { toFields, toNumeric, toOptionalText, toText } from '@/features/Dapp/bridge/payload';
import type { RequestingDApp, SignRequest } from '@/features/Dapp/flows/DAppFlowBase';
import type { TransactionParams } from '@/wallet/signRequest/signParams';

function readMessage(message: unknown): CosmosMessage {
  const { typeUrl, value } = toFields(message);
  return { typeUrl: toText(typeUrl), value: toFields(value) };
}

function readFee(fee: unknown): CosmosFee {
  const { amount, gas: limit } = toFields(fee);
  const gas = toNumeric(limit);
  if (gas === undefined) throw new Error('invalid_fee');
  const coins = (Array.isArray(amount) ? amount : []).map(toFields);
  return {
    amount: coins.map(({ denom, amount: count }) => ({ denom: toText(denom), amount: toText(count) })),
    gas,
  };
}

export async function buildCosmosMsgRequest(
  payload: unknown,
  dappInfo?: RequestingDApp,
): Promise<SignRequest<TransactionParams<'COSMOS'>>> {
  const request = toFields(payload);
  const { from, accountNumber, sequence, chainId, memo, fee, msgs: told = request.msg } = request;
  const msgs = (Array.isArray(told) ? told : []).map(readMessage);
  return {
    signParams: {
      chainType: 'COSMOS',
      chainId: toNumeric(chainId),
      // The sheet asks the chain for what is missing.
      sequence: toNumeric(sequence) ?? 0,
      accountNumber: toNumeric(accountNumber) ?? 0,
      msgs,
      memo: toOptionalText(memo),
      fee: readFee(fee),
    },
    previewParams: { from: toOptionalText(from), msgs, noLocalTx: true, ...dappInfo },
    options: {
      skipValidFields: ['to', 'amount', 'cosmosFee', 'cosmosBalance', 'cosmosBalanceAndFee'],
      previewType: 'PreviewCosmosMsg',
      throwError: true,
    },
  };
}
