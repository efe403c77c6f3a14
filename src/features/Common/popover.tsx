import { type ReactNode, useEffect, useRef } from 'react';
import { Animated, Pressable, Text } from 'react-native';
import { textOf } from '@/base/text';
import { Overlay } from '@/ui';
import { useAnnouncement } from '@/ui/announce';
import { nativeDriver } from '@/ui/nativeDriver';
import { useOwnFrame } from '@/ui/overlay/useOwnFrame';
import { color, StyleSheet, size } from '@/ui/style';

interface Options {
  /** What it points at, in points of the window. */
  place: { x: number; y: number; width: number; height: number };
  /** A text, or an element to show on the dark ground. */
  text: ReactNode;
  onOpened?: () => void;
}

const DURATION = 200;
const MARGIN = 10;

/** Shows a dark bubble below a place on the screen until the user taps outside; answers how to close it. */
export function showPopover(options: Options): () => void {
  let isOpen = true;
  const close = () => {
    if (isOpen) overlay.close();
  };
  const overlay = Overlay.show({
    children: <Popover {...options} onClose={close} />,
    onGone: () => {
      isOpen = false;
    },
  });
  return close;
}

function Popover({ place, text, onOpened, onClose }: Options & { onClose: () => void }) {
  const { columnLeft, toLayer, layerProps } = useOwnFrame();
  const opacity = useRef(new Animated.Value(0)).current;
  const latest = useRef(onOpened);
  latest.current = onOpened;
  useAnnouncement(textOf(text));

  useEffect(() => {
    const fade = Animated.timing(opacity, { toValue: 1, duration: DURATION, useNativeDriver: nativeDriver });
    fade.start(({ finished }) => {
      if (finished) latest.current?.();
    });
    return () => fade.stop();
  }, [opacity]);

  const middle = toLayer(place.x + place.width / 2);
  const rightmost = columnLeft + size.windowWidth - styles.bubble.width - MARGIN;
  const left = Math.max(columnLeft + MARGIN, Math.min(middle - styles.bubble.width * 0.6, rightmost));
  const top = place.y + place.height + 10;
  return (
    <Pressable {...layerProps} accessibilityRole="button" style={size.absoluteFillObject} onPress={onClose}>
      <Animated.View accessibilityLiveRegion="polite" style={[styles.bubble, { left, top, opacity }]}>
        {typeof text === 'string' ? <Text style={styles.text}>{text}</Text> : text}
      </Animated.View>
      <Animated.View
        style={[styles.arrow, { left: middle - styles.arrow.width / 2, top: top - 5, opacity }]}
      />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  bubble: {
    position: 'absolute',
    width: 305,
    paddingHorizontal: 15,
    paddingVertical: 12,
    borderRadius: 8,
    backgroundColor: color.b1,
  },
  text: { fontSize: 13, lineHeight: 19, color: color.white },
  arrow: {
    position: 'absolute',
    width: 12,
    height: 12,
    backgroundColor: color.b1,
    transform: [{ rotate: '45deg' }],
  },
});
