import type { EosLimit, EosPermission } from '@/store/models/types';
import { postToNode, withoutEndSlash } from './nodeRequest';

export interface EosAccount {
  account_name: string;
  /** In UTC, without saying so. */
  created: string;
  permissions: EosPermission[];
  ram_quota: number;
  ram_usage: number;
  cpu_limit: EosLimit;
  net_limit: EosLimit;
  cpu_weight: number | string;
  net_weight: number | string;
  total_resources: { net_weight: string; cpu_weight: string; ram_bytes: number } | null;
  self_delegated_bandwidth?: { net_weight: string; cpu_weight: string } | null;
  refund_request?: { net_amount: string; cpu_amount: string; request_time: string } | null;
}

export interface EosTableQuery {
  json: boolean;
  code: string;
  scope: string;
  table: string;
  limit?: number;
}

/** A transaction as the history of a node knows it. */
export interface EosTransactionRecord {
  id: string;
  block_num: number;
  block_time: string;
  last_irreversible_block: number;
  traces: unknown[];
}

/** The operations of a node, under the names of its API. */
export interface EosNode {
  get_info(): Promise<{ chain_id: string; head_block_num: number }>;
  get_block(blockNumber: number): Promise<{ block_num: number; timestamp: string; ref_block_prefix: number }>;
  get_abi(accountName: string): Promise<{ account_name: string; abi?: object }>;
  get_account(accountName: string): Promise<EosAccount>;
  get_currency_balance(code: string, account: string, symbol: string): Promise<string[]>;
  get_table_rows<Row>(query: EosTableQuery): Promise<{ rows: Row[] }>;
  push_transaction(signed: {
    signatures: string[];
    /** In hexadecimal. */
    serializedTransaction: string;
  }): Promise<{ transaction_id: string }>;
  history_get_key_accounts(publicKey: string): Promise<{ account_names: string[] }>;
  history_get_transaction(id: string): Promise<EosTransactionRecord>;
}

export function createEosNode(url: string): EosNode {
  const chain = <Answer>(operation: string, body: object = {}) =>
    postToNode<Answer>(`${withoutEndSlash(url)}/v1/chain/${operation}`, body);
  const history = <Answer>(operation: string, body: object) =>
    postToNode<Answer>(`${withoutEndSlash(url)}/v1/history/${operation}`, body);

  return {
    get_info: () => chain('get_info'),
    get_block: (blockNumber) => chain('get_block', { block_num_or_id: blockNumber }),
    get_abi: (accountName) => chain('get_abi', { account_name: accountName }),
    get_account: (accountName) => chain('get_account', { account_name: accountName }),
    get_currency_balance: (code, account, symbol) => chain('get_currency_balance', { code, account, symbol }),
    get_table_rows: (query) => chain('get_table_rows', query),
    push_transaction: ({ signatures, serializedTransaction }) =>
      chain('push_transaction', {
        signatures,
        compression: 0,
        packed_context_free_data: '',
        packed_trx: serializedTransaction,
      }),
    history_get_key_accounts: (publicKey) => history('get_key_accounts', { public_key: publicKey }),
    history_get_transaction: (id) => history('get_transaction', { id }),
  };
}
