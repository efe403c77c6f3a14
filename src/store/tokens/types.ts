import type { AssetTokenRecord } from '@/store/models/types';

/** The store completes a new record: id, wallet id, logo and whether it is the chain's own coin. */
export type NewAssetToken = Partial<AssetTokenRecord> &
  Pick<AssetTokenRecord, 'address' | 'chainType' | 'walletAddress' | 'symbol' | 'decimal'>;

/** A token that the backend lists for an account. */
export type SourceToken = NewAssetToken;

/** What the balance and price refreshes need of a token; an id only when the token is stored. */
export type RefreshableToken = Pick<
  SourceToken,
  'id' | 'address' | 'balance' | 'chainType' | 'chainId' | 'walletAddress'
>;

export interface DeFiAssets {
  total_value: number;
  protocol_list: unknown[];
  loading?: boolean;
  hasError?: boolean;
}
