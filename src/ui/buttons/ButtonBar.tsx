import { Children, type ReactNode } from 'react';
import { View } from 'react-native';
import { TouchPause } from '@/ui/modal/TouchPause';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { color, StyleSheet, size } from '@/ui/style';

/** Buttons of equal width side by side at the lower edge of the screen. */
export function ButtonBar({ children }: { children: ReactNode }) {
  const paddingBottom = Math.max(useBottomInset(), styles.bar.paddingTop);
  return (
    <View style={[styles.bar, { paddingBottom }]}>
      {Children.map(children, (button) => button && <View style={styles.button}>{button}</View>)}
      <TouchPause />
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    gap: 12,
    paddingTop: 12,
    paddingHorizontal: 15,
    borderTopWidth: size.pixel,
    borderTopColor: color.t8,
    backgroundColor: color.white,
  },
  button: { flex: 1 },
});
