import type { ReactNode } from 'react';
import { type LayoutChangeEvent, Text, View } from 'react-native';
import { color, StyleSheet, size } from '@/ui/style';

interface Props {
  label: string;
  value?: string | number | null;
  /** Of the label, in design points; "auto" for as much as it takes. */
  width?: number | 'auto';
  isRightAligned?: boolean;
  /** The value ends after as many. */
  numberOfLines?: number;
  onLabelLayout?: (event: LayoutChangeEvent) => void;
  children?: ReactNode;
}

/** A row of a preview with a line below it. */
export const RowLabel = ({
  label,
  value,
  width = 90,
  isRightAligned,
  numberOfLines,
  onLabelLayout,
  children,
}: Props) => (
  <View style={styles.row}>
    <Text
      onLayout={onLabelLayout}
      style={[styles.label, { width: width === 'auto' ? width : width * StyleSheet.ratio }]}
    >
      {label}
    </Text>
    <View style={styles.content}>
      <Text numberOfLines={numberOfLines} style={[styles.value, isRightAligned && styles.right]}>
        {value}
      </Text>
      {children}
    </View>
  </View>
);

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    paddingVertical: 12,
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
  },
  label: { paddingRight: 12, color: color.t4, fontSize: 14, lineHeight: 20 },
  content: { flex: 1 },
  value: { color: color.t2, fontSize: 14, lineHeight: 20 },
  right: { textAlign: 'right' },
});
