import { isContractTx } from '@/base/validators';
import { movesNothing } from '@/features/TxHistory/detail/txTexts';
import { txStatus } from '@/store/transactions/statuses';
import type { Tx } from '@/store/transactions/txRecord';
import { Image } from '@/ui';
import { icon, StyleSheet } from '@/ui/style';

const STATUS_ICONS = new Map([
  [txStatus.unsubmit as string | undefined, icon.txUnsubmit],
  [txStatus.pending, icon.txPending],
  [txStatus.confirming, icon.txPending],
  [txStatus.failed, icon.txFail],
  [txStatus.replaced, icon.txFail],
  [txStatus.timeout, icon.txFail],
]);

function findIcon(tx: Tx) {
  const known = STATUS_ICONS.get(tx.status);
  if (known) return known;
  if (isContractTx(tx) || movesNothing(tx)) return icon.contractFee;
  return tx.direction === 'SEND' ? icon.txSend : icon.txReceive;
}

export const AssetTxIcon = ({ tx }: { tx: Tx }) => <Image source={findIcon(tx)} style={styles.icon} />;

const styles = StyleSheet.create({ icon: { width: 24, height: 24 } });
