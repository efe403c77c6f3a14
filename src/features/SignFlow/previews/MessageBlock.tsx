import type { ReactNode } from 'react';
import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { color, StyleSheet } from '@/ui/style';

interface Props {
  label: string;
  children: ReactNode;
  style?: StyleProp<ViewStyle>;
}

/** A long text with its label above it. */
export const MessageBlock = ({ label, children, style }: Props) => (
  <View style={[styles.block, style]}>
    <Text style={styles.label}>{label}</Text>
    <View style={styles.box}>{children}</View>
  </View>
);

export const blockText = StyleSheet.create({
  plain: { color: color.t2, fontSize: 14, lineHeight: 20 },
  link: { color: color.main, fontSize: 14, lineHeight: 20 },
});

const styles = StyleSheet.create({
  block: { marginTop: 12 },
  label: { marginBottom: 6, color: color.t4, fontSize: 14, lineHeight: 20 },
  box: { padding: 12, borderRadius: 6, backgroundColor: color.t9 },
});
