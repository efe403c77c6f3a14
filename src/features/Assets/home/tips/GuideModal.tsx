import { type ReactNode, useContext } from 'react';
import { Pressable, type StyleProp, View, type ViewStyle } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { Modal } from '@/ui';
import { color, StyleSheet } from '@/ui/style';

interface Props {
  testID?: string;
  /** 1 shows the tip. */
  tipStatus?: number;
  hasArrow?: boolean;
  arrowStyle?: StyleProp<ViewStyle>;
  /** A frame round what the tip is about. */
  hasRectangle?: boolean;
  rectangleStyle?: StyleProp<ViewStyle>;
  /** The bubble. */
  style?: StyleProp<ViewStyle>;
  /** Styles are measured from the status bar at the top, else the bubble stands in the middle. */
  position?: 'top' | 'center';
  /** Without it the tip closes only by its own buttons. */
  onClosed?: () => void;
  animationDuration?: number;
  children: ReactNode;
}

const FADE = 600;
/** The next tip waits for the last one to go. */
const FADE_OUT = 200;

export const GuideRectangle = ({ style }: { style?: StyleProp<ViewStyle> }) => (
  <View pointerEvents="none" style={[styles.rectangle, style]} />
);

/** A bubble over the page that explains a piece of it. */
export function GuideModal({
  testID,
  tipStatus,
  hasArrow,
  arrowStyle,
  hasRectangle,
  rectangleStyle,
  style,
  position = 'center',
  onClosed,
  animationDuration = FADE,
  children,
}: Props) {
  const top = useContext(SafeAreaInsetsContext)?.top ?? 0;
  if (tipStatus !== 1) return null;
  const isAtTop = position === 'top';
  const canClose = onClosed !== undefined;
  // The tips at the top have no buttons, and screen readers can't press beside them.
  const Bubble = isAtTop && canClose ? Pressable : View;
  return (
    <Modal
      isVisible
      backdropPressToClose={canClose}
      backButtonClose={canClose}
      swipeToClose={false}
      onModalHide={onClosed}
      animationInTiming={animationDuration}
      animationOutTiming={Math.min(animationDuration, FADE_OUT)}
      style={isAtTop && styles.page}
    >
      <View pointerEvents="box-none" style={isAtTop && { marginTop: top }}>
        {hasRectangle && <GuideRectangle style={rectangleStyle} />}
        <Bubble
          testID={testID}
          accessibilityRole={isAtTop && canClose ? 'button' : undefined}
          onPress={isAtTop ? onClosed : undefined}
          style={[styles.bubble, style]}
        >
          {hasArrow && <View style={[styles.arrow, arrowStyle]} />}
          {children}
        </Bubble>
      </View>
    </Modal>
  );
}

/** The texts of a tip and of what looks like one. */
export const guideTextStyles = StyleSheet.create({
  title: {
    marginBottom: 8,
    fontSize: 17,
    lineHeight: 24,
    fontWeight: '600',
    color: color.t2,
    textAlign: 'center',
  },
  text: { fontSize: 14, lineHeight: 21, color: color.t4, textAlign: 'center' },
});

const styles = StyleSheet.create({
  page: { flex: 1, width: '100%' },
  rectangle: { position: 'absolute', borderWidth: 2, borderColor: color.white, borderRadius: 12 },
  bubble: { width: 315, padding: 20, borderRadius: 16, backgroundColor: color.white },
  arrow: {
    position: 'absolute',
    top: -6,
    width: 14,
    height: 14,
    borderRadius: 2,
    backgroundColor: color.white,
    transform: [{ rotate: '45deg' }],
  },
});
