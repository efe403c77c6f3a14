import { decodeFromCAIP2 } from '@/base/caip2';
import type { ChainType } from '@/base/chainTypes';
import { is } from '@/base/is';
import type { NetworkRecord } from '@/store/models/types';
import { hasAccountNonce } from '@/store/transactions/statuses';
import type { Tx } from '@/store/transactions/txRecord';
import { isSameChain } from '@/store/wallets/walletNetwork';
import { findTokenInfo } from '../detail/tokenFlows';

type ReplaceableTx = Tx & { chainType: ChainType };

/**
 * The record as a replacement needs it: with its chain and, for the signing sheet, its token. Nothing for a
 * transaction that can't be replaced from here: nonce and node are those of the current network.
 */
export function toReplaceable(tx: Tx | undefined, network: NetworkRecord): ReplaceableTx | undefined {
  const { chainType } = tx ?? {};
  if (!tx?.rawSignParams || !chainType || !hasAccountNonce(chainType)) return undefined;
  const chainId = tx.chainId ?? decodeFromCAIP2(tx.caip2)?.chainId ?? network.chainId;
  if (chainType !== network.chainType || !isSameChain(chainId, network.chainId)) return undefined;
  const { symbol, decimal } = findTokenInfo(tx.tokenInfo, tx.contractAddress) ?? {};
  const token = { symbol, decimal: is.nil(decimal) ? undefined : Number(decimal) };
  return { ...token, ...tx, chainType, chainId };
}
