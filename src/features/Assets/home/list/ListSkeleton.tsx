import { useEffect, useRef } from 'react';
import { Animated, View } from 'react-native';
import { nativeDriver } from '@/ui/nativeDriver';
import { StyleSheet, size } from '@/ui/style';

interface SkeletonProps {
  /** Whether the place of the logo is round. */
  hasRadius?: boolean;
}

const DURATION = 300;
const PAUSE = 400;

/** A value that goes up and down for as long as the component is there. */
function useFade() {
  const fade = useRef(new Animated.Value(1)).current;
  useEffect(() => {
    const to = (toValue: number) =>
      Animated.timing(fade, { toValue, duration: DURATION, useNativeDriver: nativeDriver });
    const loop = Animated.loop(
      Animated.sequence([to(0.4), Animated.delay(PAUSE / 4), to(1), Animated.delay(PAUSE)]),
    );
    loop.start();
    return () => loop.stop();
  }, [fade]);
  return fade;
}

/** The place of a row that is still loading. */
export function Skeleton({ hasRadius = true }: SkeletonProps) {
  const opacity = useFade();
  return (
    <Animated.View aria-hidden style={[styles.row, { opacity }]}>
      <View style={[styles.logo, hasRadius && styles.round]} />
      <View style={styles.texts}>
        <View style={styles.text} />
        <View style={styles.text} />
      </View>
    </Animated.View>
  );
}

export const ListSkeleton = ({ n = 5, hasRadius }: SkeletonProps & { n?: number }) => (
  <View>
    {Array.from({ length: n }, (_, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the rows are all alike
      <Skeleton key={index} hasRadius={hasRadius} />
    ))}
  </View>
);

const GROUND = '#f4f5f6';

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 15 },
  logo: { width: 40, height: 40, marginRight: 12, backgroundColor: GROUND },
  round: { borderRadius: 20 },
  texts: {
    flex: 1,
    height: 75,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    borderBottomWidth: size.pixel,
    borderBottomColor: GROUND,
  },
  text: { width: 30, height: 20, backgroundColor: GROUND },
});
