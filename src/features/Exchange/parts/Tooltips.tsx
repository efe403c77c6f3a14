/*
 * Shows a short text beside an icon, fades it in and out, and then tells the owner to hide it.
 * `Tooltips` mounts the bubble only while the visible flag is set, so a new showing starts from
 * opacity 0 with its own animation. The owner has to clear the flag in the callback, or the bubble
 * stays mounted, faded out, and can't play again.
 */
import { memo, useEffect, useRef } from 'react';
import { Animated } from 'react-native';
import { Triangle } from '@/ui';
import { LiveText } from '@/ui/LiveText';
import { nativeDriver } from '@/ui/nativeDriver';
import { StyleSheet } from '@/ui/style';

const DELAY = 100;
/**
 * Used for each direction: a full showing lasts 100 + 2000 + 2000 = 4100 ms.
 */
const FADE = 2000;
const SLATE = '#344857';

interface Props {
  tips: string;
  toolTipVisible: boolean;
  /** Hears when the bubble has gone. */
  setToolTipVisible: (isVisible: boolean) => void;
}

function Bubble({ tips, setToolTipVisible }: Omit<Props, 'toolTipVisible'>) {
  const opacity = useRef(new Animated.Value(0)).current;
  const hide = useRef(setToolTipVisible);
  // Renewed on each render, so the animation calls the latest callback though the effect doesn't
  // depend on it.
  hide.current = setToolTipVisible;

  useEffect(() => {
    const fade = (toValue: number) =>
      Animated.timing(opacity, { toValue, duration: FADE, useNativeDriver: nativeDriver });
    const showing = Animated.sequence([Animated.delay(DELAY), fade(1), fade(0)]);
    // A stopped animation reports `finished` as false, so unmounting in mid-fade doesn't call the
    // owner.
    showing.start(({ finished }) => finished && hide.current(false));
    return () => showing.stop();
  }, [opacity]);

  return (
    <Animated.View style={[styles.row, { opacity }]}>
      <LiveText style={styles.box}>{tips}</LiveText>
      <Triangle direction="right" width={4} height={10} color={SLATE} style={styles.triangle} />
    </Animated.View>
  );
}

/** A bubble to the left of the icon that it explains; it goes by itself. */
export const Tooltips = memo(function Tooltips({ toolTipVisible, ...bubble }: Props) {
  return toolTipVisible ? <Bubble {...bubble} /> : null;
});

const styles = StyleSheet.create({
  // Its parent is hardly wider than the icon.
  row: {
    position: 'absolute',
    right: 18,
    top: -4,
    width: 250,
    flexDirection: 'row',
    justifyContent: 'flex-end',
    pointerEvents: 'none',
  },
  box: {
    flexShrink: 1,
    paddingHorizontal: 8,
    paddingVertical: 4,
    borderRadius: 3,
    overflow: 'hidden',
    backgroundColor: SLATE,
    color: '#FBFCFD',
    fontSize: 12,
    lineHeight: 16,
  },
  triangle: { marginTop: 7 },
});
