/*
 * Shows a bubble with an arrow at a point of the window. `Tip.show` and `Tip.hide` only emit
 * events; `TipLayer` listens to them and draws the element that came last, so the two need no
 * reference to each other. The bubble measures itself and its layer to turn window points into
 * layer positions, and it ends by a press anywhere on the layer, the escape key or its timer.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { Animated, Platform, Pressable, Text } from 'react-native';
import { eventBus } from '@/base/eventBus';
import { textOf } from '@/base/text';
import { useAnnouncement } from '@/ui/announce';
import { Image } from '@/ui/icon/Image';
import { useEscapeKey } from '@/ui/modal/useEscapeKey';
import { nativeDriver } from '@/ui/nativeDriver';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { useLayerContent } from './layers';
import { useOwnFrame } from './useOwnFrame';

const SHOW = 'TipShow';
const HIDE = 'TipHide';
/**
 * Milliseconds, counted from the mounting of the bubble.
 */
const LIFETIME = 6000;

/** The layer leaves the header free. */
const LAYER_TOP = (Platform.OS === 'ios' ? 54 : 44) * StyleSheet.ratio;

interface TipOptions {
  /** The point that the arrow touches, in points of the window. */
  position: { x: number; y: number };
  /**
   * The side of the point on which the bubble lies; 'top' puts it above.
   */
  align?: 'top' | 'bottom';
  title?: ReactNode;
  text?: string;
}

const hide = () => void eventBus.emit(HIDE);

/** A small bubble that points at a place on the screen. */
export const Tip = {
  // The key makes a later tip a new bubble, so zoom, measured height and timer start afresh
  // instead of carrying on from the one before.
  show: (options: TipOptions) =>
    void eventBus.emit(SHOW, { content: <TipBubble key={Date.now()} {...options} /> }),
  hide,
};

export function TipLayer() {
  return useLayerContent(SHOW, HIDE);
}

/** Where arrow and bubble begin, from the top of the layer. */
function placeTip(y: number, align: 'top' | 'bottom', bubbleHeight: number) {
  const point = y - LAYER_TOP;
  // With the point at 200 and a bubble 60 high, 'top' puts the bubble from 130 to 190 and the
  // arrow two pixels above 190, so that it overlaps the bubble's edge. 'bottom' starts the bubble
  // at 217 and needs no height.
  return align === 'bottom'
    ? { arrow: point + 10 + 2 * size.pixel, bubble: point + 17 }
    : { arrow: point - 10 - 2 * size.pixel, bubble: point - bubbleHeight - 10 };
}

function TipBubble({ position, align = 'top', title, text }: TipOptions) {
  // Zero until the first layout, when a bubble above its point moves up to its real place; the
  // zoom from zero opacity covers that step.
  const [bubbleHeight, setBubbleHeight] = useState(0);
  const zoom = useRef(new Animated.Value(0)).current;

  useEffect(() => {
    Animated.timing(zoom, { toValue: 1, duration: 500, useNativeDriver: nativeDriver }).start();
    // The event hides whichever tip is shown, so a timer that outlived its bubble would cut the
    // next one short.
    const timer = setTimeout(hide, LIFETIME);
    return () => clearTimeout(timer);
  }, [zoom]);

  useEscapeKey(true, hide);
  useAnnouncement([title, text].map(textOf).join(' ').trim());

  const { columnLeft, toLayer, layerProps } = useOwnFrame();
  const tops = placeTip(position.y, align, bubbleHeight);
  const motion = { opacity: zoom, transform: [{ scale: zoom }] };
  return (
    <Pressable {...layerProps} style={styles.layer} onPress={hide} accessibilityRole="button">
      <Animated.View
        accessibilityLiveRegion="polite"
        style={[styles.bubble, { top: tops.bubble, left: columnLeft }, motion]}
        onLayout={({ nativeEvent }) => setBubbleHeight(nativeEvent.layout.height)}
      >
        {typeof title === 'string' ? <Text style={styles.text}>{title}</Text> : title}
        {text ? <Text style={styles.text}>{text}</Text> : null}
      </Animated.View>
      <Animated.View style={[styles.arrow, { top: tops.arrow, left: toLayer(position.x) - 12 }, motion]}>
        <Image source={align === 'bottom' ? icon.tipsStart : icon.tipsEnd} style={arrowSize} />
      </Animated.View>
    </Pressable>
  );
}

/**
 * `placeTip` counts on the height of 10, and the arrow's `left` on half the width: a point at 100
 * in the layer gives 88.
 */
const arrowSize = { width: 24, height: 10 };

/**
 * The layer's `top` is what `placeTip` subtracts, so both must use the same constant. The bubble's
 * width leaves out 34, which its two margins of 17 fill again.
 */
const styles = {
  layer: { ...size.absoluteFillObject, top: LAYER_TOP },
  arrow: { position: 'absolute', zIndex: 100 } as const,
  ...StyleSheet.create({
    bubble: {
      position: 'absolute',
      zIndex: 99,
      width: size.fullScreenWidth - 34,
      marginHorizontal: 17,
      paddingVertical: 10,
      paddingHorizontal: 15,
      backgroundColor: color.line,
      borderRadius: 8,
      borderWidth: size.pixel,
      borderColor: color.line,
    },
    text: { color: color.t13, fontSize: 14, lineHeight: 22, textAlign: 'left' },
  }),
};
