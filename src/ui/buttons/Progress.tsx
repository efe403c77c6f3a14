import { type StyleProp, View, type ViewStyle } from 'react-native';
import { color as colors, StyleSheet } from '@/ui/style';

interface Props {
  /** From 0 to 1. */
  progress?: number;
  color?: string;
  backgroundColor?: string;
  /** Part of the contract; a bar without a known share is never shown. */
  indeterminate?: boolean;
  style?: StyleProp<ViewStyle>;
}

export function Progress({ progress = 0, color = colors.main, backgroundColor = colors.t8, style }: Props) {
  const percent = Math.round(Math.min(Math.max(progress || 0, 0), 1) * 100);
  return (
    <View
      role="progressbar"
      aria-valuenow={percent}
      aria-valuemin={0}
      aria-valuemax={100}
      style={[styles.track, { backgroundColor }, style]}
    >
      <View style={[styles.fill, { backgroundColor: color, width: `${percent}%` }]} />
    </View>
  );
}

const styles = StyleSheet.create({
  track: { height: 4, borderRadius: 2, overflow: 'hidden' },
  fill: { height: '100%', borderRadius: 2 },
});
