import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { getTxStatus } from '@/features/TxHistory/detail/txTexts';
import type { StoredTx } from '@/features/TxHistory/list/TxActions';
import { txStatus } from '@/store/transactions/statuses';
import type { TxFilter } from '@/store/transactions/transactions';
import type { Tx } from '@/store/transactions/txRecord';
import { color, StyleSheet, size } from '@/ui/style';
import { AssetTxIcon } from './AssetTxIcon';

export interface TxItemProps {
  tx: StoredTx;
  /** Of the selected tab. */
  filterKey: TxFilter;
  /** The account's next one. */
  nonce?: number;
  hideUnit?: boolean;
  testID?: string;
}

interface Props {
  tx: Tx;
  /** A row that the tab leaves out keeps its place without height, and goes on following its payment. */
  isVisible: boolean;
  testID?: string;
  party: string;
  amount: string;
  date: string;
  /** Above the status. */
  note?: string;
  status?: ReactNode;
  onPress: () => void;
  /** Under the texts. */
  children?: ReactNode;
}

/** A final success needs no word. */
export const getStatusText = (tx: Tx): string | undefined =>
  tx.status === txStatus.success ? undefined : getTxStatus(tx).text;

/** A row of a token's movements. */
export const AssetTxFrame = ({
  tx,
  isVisible,
  testID,
  party,
  amount,
  date,
  note,
  status,
  onPress,
  children,
}: Props) => (
  <View style={isVisible ? styles.item : styles.hidden} aria-hidden={!isVisible}>
    <PlatformTouchable
      testID={testID}
      underlayColor={color.t10}
      disabled={!isVisible}
      onPress={onPress}
      style={styles.row}
    >
      <View style={styles.icon}>
        <AssetTxIcon tx={tx} />
      </View>
      <View style={styles.lines}>
        <View style={styles.line}>
          <Text numberOfLines={1} style={styles.party}>
            {party}
          </Text>
          <Text numberOfLines={1} style={[styles.amount, tx.direction === 'SEND' && styles.sent]}>
            {amount}
          </Text>
        </View>
        <View style={styles.line}>
          <Text style={styles.minor}>{date}</Text>
          <View style={styles.state}>
            {note ? <Text style={styles.minor}>{note}</Text> : null}
            {typeof status === 'string' ? <Text style={styles.minor}>{status}</Text> : status}
          </View>
        </View>
      </View>
    </PlatformTouchable>
    <View style={styles.below}>{children}</View>
  </View>
);

const styles = StyleSheet.create({
  item: { backgroundColor: color.white },
  hidden: { height: 0, overflow: 'hidden' },
  row: { flexDirection: 'row', alignItems: 'center', paddingTop: 12, paddingRight: 15 },
  icon: { width: 50, alignItems: 'center' },
  lines: { flex: 1 },
  line: { flexDirection: 'row', justifyContent: 'space-between' },
  party: { flexShrink: 0, maxWidth: '60%', color: color.t2, fontSize: 14, lineHeight: 21 },
  amount: { flexShrink: 1, marginLeft: 10, color: color.green, fontSize: 15, lineHeight: 21 },
  sent: { color: color.main },
  minor: { color: color.t4, fontSize: 12, lineHeight: 18 },
  state: { alignItems: 'flex-end' },
  below: {
    marginLeft: 50,
    paddingRight: 15,
    paddingBottom: 11,
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
  },
});
