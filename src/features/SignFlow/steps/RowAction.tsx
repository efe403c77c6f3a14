import { Pressable, Text, View } from 'react-native';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';

interface Props {
  label: string;
  value?: string | number | null;
  /** A second line below the value. */
  detail?: string | null;
  /** Of the label, in design points. */
  width?: number;
  /** The test id of the value. */
  valueId?: string;
  onPress?: () => void;
}

/** A row of a preview that can lead on. */
export function RowAction({ label, value, detail, width = 90, valueId, onPress }: Props) {
  const content = (
    <>
      <Text style={[styles.label, { width: width * StyleSheet.ratio }]}>{label}</Text>
      <View style={styles.content}>
        <Text testID={valueId} style={styles.value}>
          {value}
        </Text>
        {detail ? <Text style={styles.detail}>{detail}</Text> : null}
      </View>
    </>
  );
  if (!onPress) return <View style={styles.row}>{content}</View>;
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      {content}
      <Image source={icon.arrowRightGray} style={styles.arrow} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'flex-start', paddingVertical: 12 },
  pressed: { opacity: 0.6 },
  label: { paddingRight: 12, color: color.t4, fontSize: 14, lineHeight: 20 },
  content: { flex: 1 },
  value: { color: color.t2, fontSize: 14, lineHeight: 20 },
  detail: { marginTop: 2, color: color.t4, fontSize: 12, lineHeight: 17 },
  arrow: { width: 16, height: 16, marginTop: 2, marginLeft: 8 },
});
