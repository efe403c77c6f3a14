import type { ReactNode } from 'react';
import { type LayoutChangeEvent, Pressable, Text, View } from 'react-native';
import { Image, type ImageSource } from '@/ui/icon/Image';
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
  /** What a press on the value does, and the icon that says so. */
  action?: { icon: ImageSource; onPress?: () => void };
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
  action,
  children,
}: Props) => {
  const content = (
    <View style={styles.content}>
      <Text numberOfLines={numberOfLines} style={[styles.value, isRightAligned && styles.right]}>
        {value}
      </Text>
      {children}
    </View>
  );
  return (
    <View style={styles.row}>
      <Text
        onLayout={onLabelLayout}
        style={[styles.label, { width: width === 'auto' ? width : width * StyleSheet.ratio }]}
      >
        {label}
      </Text>
      {action ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${label}: ${value}`}
          onPress={action.onPress}
          style={({ pressed }) => [styles.action, pressed && styles.pressed]}
        >
          {content}
          <Image source={action.icon} style={styles.icon} />
        </Pressable>
      ) : (
        content
      )}
    </View>
  );
};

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
  action: { flex: 1, flexDirection: 'row', alignItems: 'center' },
  pressed: { opacity: 0.6 },
  icon: { width: 16, height: 16, marginLeft: 8 },
});
