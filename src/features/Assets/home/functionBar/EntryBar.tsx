import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { PlatformTouchable, type PlatformTouchableProps } from '@/features/Common/PlatformTouchable';
import { Image } from '@/ui';
import { color, icon, StyleSheet, size } from '@/ui/style';
import type { OpacityFactors } from './masks';

export const PRESSED = color.paleGrey;

/** The frame of a row of shortcuts. */
export const EntryBar = ({ children }: { children: ReactNode }) => <View style={styles.bar}>{children}</View>;

function Mask({ factors, isRight = false }: { factors: OpacityFactors; isRight?: boolean }) {
  const [first, second = first, ...rest] = factors.map((factor) => `rgba(255, 255, 255, ${factor})`);
  if (!first || !second) return null;
  return (
    <LinearGradient
      colors={[first, second, ...rest]}
      start={{ x: 0, y: 0 }}
      end={{ x: 1, y: 0 }}
      pointerEvents="none"
      style={[styles.mask, isRight ? styles.right : styles.left]}
    />
  );
}

interface MaskProps {
  leftOpacityFactors: OpacityFactors;
  rightOpacityFactors: OpacityFactors;
  children: ReactNode;
}

/** The frame with its entries fading out at the edges. */
export const EntryBarWithMask = ({ leftOpacityFactors, rightOpacityFactors, children }: MaskProps) => (
  <EntryBar>
    {children}
    <Mask factors={leftOpacityFactors} />
    <Mask isRight factors={rightOpacityFactors} />
  </EntryBar>
);

/** Opens what a bar has no room for. */
export const EntryBarExpand = ({ style, onPress }: Pick<PlatformTouchableProps, 'style' | 'onPress'>) => (
  <PlatformTouchable underlayColor={PRESSED} style={[styles.expand, style]} onPress={onPress}>
    <Image source={icon.arrowDown} style={styles.arrow} />
  </PlatformTouchable>
);

const styles = StyleSheet.create({
  bar: {
    height: 65,
    flexDirection: 'row',
    marginHorizontal: 15,
    marginBottom: 15,
    borderWidth: size.pixel,
    borderRadius: 8,
    borderColor: color.line,
    backgroundColor: color.white,
    overflow: 'hidden',
  },
  mask: { position: 'absolute', top: 0, bottom: 0, width: 50 },
  left: { left: 0 },
  right: { right: 0 },
  expand: { width: 39, height: 50, alignItems: 'center', justifyContent: 'center' },
  arrow: { width: 12, height: 12 },
});
