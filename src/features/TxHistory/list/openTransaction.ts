import type { HistoryTx } from '@/store/transactions/historyTx';
import type { RouteTarget } from '@/ui/navigation/navTarget';

/** The detail of a transaction on the networks whose history the wallet server keeps. */
export const toTransactionDetail = (tx: HistoryTx, nonce?: number): RouteTarget => ({
  screen: 'TransactionDetail',
  passProps: { tx, nonce, txParams: { caip2: tx.caip2, account: tx.walletAddress, txHash: tx.txHash } },
});
