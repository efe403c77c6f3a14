import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { Image } from '@/ui';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { deriveTxTypeIcon } from '../detail/txTexts';
import type { ListedTx } from './historyRecords';

interface Props {
  tx: ListedTx;
  onPress: () => void;
  children: ReactNode;
  /** Under the lines, with buttons of its own. */
  below?: ReactNode;
}

/** A row of a history: the icon of the transaction's type beside the lines about it. */
export const TxRowFrame = ({ tx, onPress, children, below }: Props) => (
  <View>
    <PlatformTouchable testID="txRow" underlayColor={color.t10} style={styles.row} onPress={onPress}>
      <Image source={icon[deriveTxTypeIcon(tx.txType, tx.status)]} style={styles.icon} />
      <View style={styles.lines}>{children}</View>
    </PlatformTouchable>
    <View style={styles.below}>{below}</View>
  </View>
);

/** One line: a text at the left, another at the right, which gives way when both are long. */
export const TxLine = ({
  left,
  right,
  isMinor = false,
}: {
  left: ReactNode;
  right?: ReactNode;
  isMinor?: boolean;
}) => {
  const style = isMinor ? styles.minor : styles.main;
  return (
    <View style={styles.line}>
      <Text numberOfLines={1} style={[style, styles.left]}>
        {left}
      </Text>
      {typeof right === 'string' ? (
        <Text numberOfLines={1} style={[style, styles.right]}>
          {right}
        </Text>
      ) : (
        right
      )}
    </View>
  );
};

const styles = StyleSheet.create({
  row: { flexDirection: 'row', paddingTop: 12, paddingBottom: 4, paddingHorizontal: 15 },
  icon: { width: 32, height: 32, marginTop: 2, marginRight: 12 },
  lines: { flex: 1 },
  below: {
    marginLeft: 59,
    marginRight: 15,
    paddingBottom: 8,
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
  },
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  left: { flexShrink: 0, maxWidth: '65%' },
  right: { flexShrink: 1, marginLeft: 12, textAlign: 'right' },
  main: { color: color.t2, fontSize: 15, lineHeight: 21 },
  minor: { color: color.t4, fontSize: 12, lineHeight: 18 },
});
