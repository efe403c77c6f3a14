/*
 * Reads account histories and withdrawal times from zkSync's REST service, both through `get`,
 * which picks the host by chain id and throws on a status outside 200 to 299.
 */
import type { ChainId } from '@/base/caip2';
import { TIMEOUT } from '@/base/constants';
import { gatewayHttpClient } from '@/platform/gateway';
import { getZkConfig } from './zkConfig';

/** An entry of an account's history, as the service writes it. */
export interface ZksyncHistoryTx {
  hash: string;
  created_at: string;
  commited: boolean;
  verified: boolean;
  fail_reason: string | null;
  tx: {
    type: string;
    amount?: string;
    fee?: string;
    feeToken?: number;
    token?: string;
    from?: string;
    to?: string;
    /**
     * A deposit has its token, amount and addresses in here instead of beside `type`.
     */
    priority_op?: { token: string; amount: string; from: string; to: string };
  };
}

async function get<Answer>(path: string, chainId: ChainId): Promise<Answer> {
  const url = `${getZkConfig(chainId).restapi}/${path}`;
  const { data, status } = await gatewayHttpClient.get<Answer>(url, {
    timeout: TIMEOUT,
    // Lets every status through to the check below, so that the error names the URL and the code.
    validateStatus: () => true,
  });
  if (status < 200 || status > 299) throw new Error(`Request to ${url} failed with status code ${status}`);
  return data;
}

export const zksyncRestClient = {
  /** The newest 100 entries. */
  async getAccountHistory(address: string, chainId: ChainId): Promise<ZksyncHistoryTx[]> {
    const txs = await get<ZksyncHistoryTx[]>(`account/${address}/history/0/100`, chainId);
    // A successful answer that is no list is an error, so it can't pass for an empty history.
    if (!Array.isArray(txs)) throw new Error('invalid_response');
    // Drops entries that are null or lack `tx`, so callers can read `tx` without a check.
    return txs.filter((entry) => entry?.tx);
  },
  /** When withdrawals made now would be processed, in seconds since the epoch. */
  getWithdrawalProcessingTime: (chainId: ChainId) =>
    get<{ normal: number; fast: number }>('withdrawal_processing_time', chainId),
};
