import type { ChainType } from '@/base/chainTypes';

export interface RiskInfo {
  riskLevel?: number;
  message?: string;
  messageType?: string;
}

/** A token that the backend lists for an account. */
export interface SourceToken {
  id?: string;
  address: string;
  symbol: string;
  decimal: number;
  balance?: string;
  logo?: unknown;
  logoUrl?: string;
  verified?: unknown;
  /** The account holds the token or has dealt with it. */
  associated?: unknown;
  mode?: string;
  riskInfo?: unknown;
  /** 1 for a risky token; older records carry it in place of `riskInfo`. */
  risk?: unknown;
  chainType: ChainType;
  walletAddress: string;
  chainId?: number | string | null;
  [field: string]: unknown;
}

/** What the balance and price refreshes need of a token; an id only when the token is stored. */
export type RefreshableToken = Pick<
  SourceToken,
  'id' | 'address' | 'balance' | 'chainType' | 'chainId' | 'walletAddress'
>;

export interface DeFiAssets {
  total_value: number;
  protocol_list: unknown[];
  loading?: boolean;
  [field: string]: unknown;
}
