import { findByChain } from '@/base/chainTypes';
import { CONFIRM_NUMBER_MAP, SAFE_BLOCK_CONFIRM_NUMBER, txStatus } from '@/store/transactions/statuses';
import type { Tx } from '@/store/transactions/txRecord';

interface Height {
  latest?: number;
  safe?: unknown;
}

export const isOnItsWay = ({ status }: Tx): boolean =>
  status === txStatus.pending || status === txStatus.confirming;

/** The share of the confirmations that make the payment final; while it is open, one is always missing. */
export function getProgress(tx: Tx, { latest, safe }: Height, told: number): number {
  const needed = safe ? SAFE_BLOCK_CONFIRM_NUMBER : (findByChain(CONFIRM_NUMBER_MAP, tx.chainType) ?? 1);
  const blockNumber = Number(tx.blockNumber ?? 0);
  const confirmations = blockNumber > 0 && latest ? latest - blockNumber : told;
  const most = isOnItsWay(tx) ? needed - 1 : needed;
  return Math.max(Math.min(confirmations, most), 0) / needed;
}
