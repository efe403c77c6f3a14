/*
 * Looks up Tron tokens by id or contract and brings the two kinds of answer into one common form.
 * Both lookups send their query to the selected node, take the first entry and throw
 * token_not_found when there is none. A failed request rejects with its own error.
 */
import { TIMEOUT } from '@/base/constants';
import { withoutEndSlash } from '@/chains/providers/nodeRequest';
import { providerRegistry } from '@/chains/providers/providers';
import { gatewayHttpClient } from '@/platform/gateway';

/** Asks the selected node, which also answers the paths of an explorer. */
export async function getFromExplorer<Answer>(path: string, query: object): Promise<Answer> {
  // Paths begin with a slash, so the URL must not end with one. It is read on each call, so a
  // change of node counts from the next request.
  const url = withoutEndSlash(providerRegistry.trx.rpcUrl) + path;
  return (await gatewayHttpClient.get<Answer>(url, { params: query, timeout: TIMEOUT })).data;
}

export interface TronToken {
  name: string;
  address: string;
  logo?: string;
  symbol: string;
  decimal: number;
  tokenType: string;
}

interface Trc10Entry {
  name: string;
  tokenID: string | number;
  imgUrl?: string;
  abbr: string;
  precision: number;
}

export async function getTRC10TokenByAddress(id: string): Promise<TronToken> {
  const { data } = await getFromExplorer<{ data?: Trc10Entry[] }>('/api/token', { id, showAll: 1 });
  const token = data?.[0];
  if (!token) throw new Error('token_not_found');
  // The id may arrive as a number and is made text, so 1000001 becomes '1000001'. These entries
  // carry no type, so it is set here, while TRC20 entries bring their own.
  return {
    name: token.name,
    address: String(token.tokenID),
    logo: token.imgUrl,
    symbol: token.abbr,
    decimal: token.precision,
    tokenType: 'trc10',
  };
}

interface Trc20Entry {
  name: string;
  contract_address: string;
  icon_url?: string;
  symbol: string;
  decimals: number;
  tokenType: string;
}

export async function getTRC20TokenByAddress(contract: string): Promise<TronToken> {
  const answer = await getFromExplorer<{ trc20_tokens?: Trc20Entry[] }>('/api/token_trc20', { contract });
  const token = answer.trc20_tokens?.[0];
  if (!token) throw new Error('token_not_found');
  return {
    name: token.name,
    address: token.contract_address,
    logo: token.icon_url,
    symbol: token.symbol,
    decimal: token.decimals,
    tokenType: token.tokenType,
  };
}
