/*
 * Draws a progress bar and the action buttons for a transaction that is still open or can be
 * retried, and nothing for others. The bar compares the transaction's block with the latest one
 * known for its chain.
 */
import { findByChain } from '@/base/chainTypes';
import type { ChainRecord } from '@/store/models/types';
import type { HistoryTx } from '@/store/transactions/historyTx';
import { isTxRetryAble } from '@/store/transactions/nonce';
import { CONFIRM_NUMBER_MAP, SAFE_BLOCK_CONFIRM_NUMBER, txStatus } from '@/store/transactions/statuses';
import type { Tx } from '@/store/transactions/txRecord';
import { Progress } from '@/ui';
import { StyleSheet } from '@/ui/style';
import { goToSpeedPreviewForEthereum } from '@/wallet/transfer/speedUp/navigation';
import { TxActions, useResubmission } from './TxActions';

type Block = NonNullable<ChainRecord['block']>[string];

/** The share of the blocks that the transaction needs on top of its own. */
export function getProgress(tx: Tx, { latest = 0, safe }: Block = {}): number {
  // Just the presence of safe counts here, not its value. A chain missing from the map needs 1
  // block.
  const needed = safe
    ? SAFE_BLOCK_CONFIRM_NUMBER
    : (findByChain(CONFIRM_NUMBER_MAP, tx.chainType ?? 'ETHEREUM') ?? 1);
  const blockNumber = Number(tx.blockNumber ?? 0);
  // Not in a block yet, or waiting for a retry: the bar stays empty.
  if (blockNumber <= 0 || isTxRetryAble(tx)) return 0;
  // Needing 12, block 100 with latest 105 gives 5/12; latest 200 gives 11/12, never full. An
  // unknown latest counts as 0 and gives 0.
  return Math.max(Math.min(latest - blockNumber, needed - 1), 0) / needed;
}

interface Props {
  tx: HistoryTx & { id: string };
  nonce: number;
  chain?: ChainRecord;
}

/** How far an open payment is, and what the user can do for one that hangs. */
export function TxProgress({ tx, nonce, chain }: Props) {
  // Called before the early return, as hooks must run on each render.
  const resubmission = useResubmission(tx);
  if (!isTxRetryAble(tx) && tx.status !== txStatus.pending && tx.status !== txStatus.confirming) return null;
  return (
    <>
      <Progress progress={getProgress(tx, chain?.block?.[tx.caip2])} style={styles.bar} />
      <TxActions tx={tx} nonce={nonce} openAction={goToSpeedPreviewForEthereum} {...resubmission} />
    </>
  );
}

const styles = StyleSheet.create({
  bar: { marginTop: 4, marginBottom: 4 },
});
