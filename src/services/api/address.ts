import { jsonrpc } from '@/services/http/client';
import { getSecurityHost } from '@/services/http/hosts';

/** An address with the network it is asked for, by CAIP-2 id or by chain type and id. */
export interface AddressQuery {
  address: string;
  caip2?: string;
  chainType?: string;
  chainId?: number | string;
}

export interface AddressInfo {
  /** "block", "warning", "normal" or another word for the risk. */
  type: string;
  /** A text key. */
  message?: string;
  gas?: number | string;
  data?: unknown;
}

export interface WhitelistEntry {
  inWhitelist: boolean;
}

const getList = async <T>(method: string, params: AddressQuery[]): Promise<T[]> =>
  (await jsonrpc.get<T[] | null>(getSecurityHost(), method, params)) ?? [];

export const addressApi = {
  getInfo: (params: AddressQuery[]) => getList<AddressInfo>('wallet.getInfo', params),
  whitelistCheck: (params: AddressQuery[]) => getList<WhitelistEntry>('whitelist.checkAddress', params),
};
