import { Pressable, Text, View } from 'react-native';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet, size } from '@/ui/style';

export interface ApproveRow {
  /** The label. */
  key: string;
  value: string;
  /** The value can be changed. */
  isEditable?: boolean;
  /** The value leads on. */
  onlyPress?: boolean;
  onPress?: () => void;
}

const Row = ({ row: { key: label, value, isEditable, onlyPress, onPress } }: { row: ApproveRow }) => (
  <View style={styles.row}>
    <Text style={styles.label}>{label}</Text>
    {isEditable || onlyPress ? (
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${label}: ${value}`}
        onPress={onPress}
        style={({ pressed }) => [styles.action, pressed && styles.pressed]}
      >
        <View style={styles.content}>
          <Text style={styles.value}>{value}</Text>
        </View>
        <Image source={isEditable ? icon.editable : icon.arrowRightGray} style={styles.icon} />
      </Pressable>
    ) : (
      <View style={styles.content}>
        <Text style={styles.value}>{value}</Text>
      </View>
    )}
  </View>
);

/** Who gets an allowance, of how much, and what that costs. */
export const ApproveRowList = ({ list }: { list: ApproveRow[] }) =>
  list.map((row) => <Row key={row.key} row={row} />);

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    paddingVertical: 12,
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
  },
  label: { width: 90, paddingRight: 12, color: color.t4, fontSize: 14, lineHeight: 20 },
  action: { flex: 1, flexDirection: 'row', alignItems: 'center' },
  pressed: { opacity: 0.6 },
  content: { flex: 1 },
  value: { color: color.t2, fontSize: 14, lineHeight: 20 },
  icon: { width: 16, height: 16, marginLeft: 8 },
});
