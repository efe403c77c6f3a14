import { LinearGradient, type LinearGradientProps } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { Text as Label, type StyleProp, View, type ViewStyle } from 'react-native';
import { color, StyleSheet, size } from '@/ui/style';

interface BackdropProps {
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

const Preset = ({ style, children }: BackdropProps) => <View style={[styles.preset, style]}>{children}</View>;

const Secondary = ({ style, children }: BackdropProps) => (
  <View style={[styles.secondary, style]}>{children}</View>
);

const Linear = (props: Partial<LinearGradientProps>) => (
  <LinearGradient
    start={{ x: 0, y: 0 }}
    end={{ x: 0.5, y: 0.65 }}
    colors={['rgba(255, 255, 255, .45)', 'rgba(255, 255, 255, 1)']}
    style={styles.fill}
    {...props}
  />
);

const Text = ({ text = 'Velmora', children }: { text?: string; children?: ReactNode }) => (
  <Linear>{children ?? <Label style={styles.text}>{text}</Label>}</Linear>
);

/** What may lie behind the sheet stack. */
export const Overlay = { Preset, Text, Linear, Secondary };

const fill = { ...size.absoluteFillObject, alignItems: 'center', justifyContent: 'center' } as const;

const styles = StyleSheet.create({
  fill,
  preset: { ...fill, backgroundColor: '#f0f0f0', opacity: 0.45 },
  secondary: { ...fill, backgroundColor: '#101010', opacity: 0.32 },
  text: { paddingBottom: 10, color: color.secondery1, fontSize: 12 },
});
