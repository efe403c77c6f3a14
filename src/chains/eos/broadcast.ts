import type { EosTransaction } from '@/chains/providers/eosTransactions';
import { eosApi } from '@/chains/providers/providers';
import { getNode } from './node';
import { raiseEosRpcError } from './rpcError';

export type EosSignResult = { signs: string[]; hash?: string }[];

export function getApi() {
  if (!eosApi.api) throw new Error('network_request_failed');
  return eosApi.api;
}

/** Broadcasts a signed transaction and gives its id. */
export async function sendRawTransaction(signResults: EosSignResult, tr: EosTransaction): Promise<string> {
  try {
    const serializedTransaction = await getApi().serializeTransaction(tr);
    const signatures = signResults[0]?.signs ?? [];
    return (await getNode().push_transaction({ signatures, serializedTransaction })).transaction_id;
  } catch (error) {
    return raiseEosRpcError(error);
  }
}
