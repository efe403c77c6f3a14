/*
 * Draws the panel in which a request is confirmed, with a dark layer behind it. useMask owns the
 * opacity of that layer, and its caller passes the value to SignSheet and calls fadeOut when
 * closing. The panel's height follows the room that is left above the keyboard.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import {
  Animated,
  Easing,
  KeyboardAvoidingView,
  Platform,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native';
import { t } from '@/i18n/translate';
import { FocusTrap } from '@/ui/modal/FocusTrap';
import { useSheetPlace } from '@/ui/modal/sheetPlace';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { useEscapeKey } from '@/ui/modal/useEscapeKey';
import { nativeDriver } from '@/ui/nativeDriver';
import { color, StyleSheet, size } from '@/ui/style';

const MASK_DELAY_MS = 300;
const MASK_IN_MS = 600;
/**
 * Also the time that closing waits before it reports the cancel, so a change here moves both.
 */
export const MASK_OUT_MS = 150;

/** Fades the layer behind the sheet in, once the sheet has slid up, and out again. */
export function useMask() {
  const mask = useRef(new Animated.Value(0)).current;
  const fade = (toValue: number, duration: number, easing: (value: number) => number) =>
    Animated.timing(mask, { toValue, duration, easing, useNativeDriver: nativeDriver }).start();
  // Kept in a ref so that the effect below runs once. A new function on each render would restart
  // the timer and the fade.
  const fadeIn = useRef(() => fade(1, MASK_IN_MS, Easing.elastic(0.8))).current;

  useEffect(() => {
    const timer = setTimeout(fadeIn, MASK_DELAY_MS);
    // A sheet that goes within the first 300 ms never starts its fade.
    return () => clearTimeout(timer);
  }, [fadeIn]);

  return { mask, fadeOut: () => fade(0, MASK_OUT_MS, Easing.out(Easing.ease)) };
}

const MIN_HEIGHT = 420;
const TOP_GAP = 20;

interface Props {
  /** The opacity of the layer behind the sheet. */
  mask: Animated.Value;
  isFullScreen?: boolean;
  onEscape: () => void;
  children: ReactNode;
}

/** The panel at the bottom of the screen in which the user confirms and signs. */
export function SignSheet({ mask, isFullScreen, onEscape, children }: Props) {
  const { height } = useWindowDimensions();
  // Starts as the window's height until the layout is measured; a measured height of 0 falls back
  // to it too.
  const [room, setRoom] = useState(height);
  const bottomInset = useBottomInset();
  const { isFocused } = useSheetPlace({});
  // isFocused governs both this key and the focus trap.
  useEscapeKey(isFocused, onEscape);

  const highest = room - TOP_GAP;
  // With a ratio of 1 and an inset of 34 the panel wants 454. In a room of 800 it gets that as its
  // least height and may grow to 780; if the keyboard leaves 400, the limit of 380 wins.
  const wanted = isFullScreen ? highest : MIN_HEIGHT * StyleSheet.ratio + bottomInset;

  return (
    <FocusTrap isActive={isFocused} aria-label={t('signature')} style={styles.fill}>
      <Animated.View style={[styles.fill, styles.mask, { opacity: mask }]} />
      <KeyboardAvoidingView behavior={Platform.OS === 'ios' ? 'padding' : 'height'} style={styles.place}>
        <View
          style={styles.room}
          onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.height || height)}
        >
          <View
            testID="signSheet"
            style={[
              styles.sheet,
              { minHeight: Math.min(wanted, highest), maxHeight: highest, paddingBottom: bottomInset },
            ]}
          >
            {children}
          </View>
        </View>
      </KeyboardAvoidingView>
    </FocusTrap>
  );
}

const fill: ViewStyle = { ...size.absoluteFillObject, outlineStyle: 'solid', outlineWidth: 0 };

const styles = {
  fill,
  mask: { backgroundColor: 'rgba(0, 0, 0, 0.5)' },
  place: { flex: 1, width: '100%', maxWidth: size.windowWidth, alignSelf: 'center' },
  room: { flex: 1, justifyContent: 'flex-end' },
  sheet: {
    width: '100%',
    overflow: 'hidden',
    borderTopLeftRadius: 6 * StyleSheet.ratio,
    borderTopRightRadius: 6 * StyleSheet.ratio,
    backgroundColor: color.white,
  },
} satisfies Record<string, ViewStyle>;
