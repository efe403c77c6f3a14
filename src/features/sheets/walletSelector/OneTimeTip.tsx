/*
 * Shows a small bubble for as long as `followTip` reports its `id` as visible. A press can dismiss
 * the tip and then calls the parent after a short delay; the stored state lives outside the
 * component, so other code can dismiss the same tip by its `id`.
 */
import { useEffect, useState } from 'react';
import { Pressable, type StyleProp, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { color, StyleSheet } from '@/ui/style';
import { dismissTip, followTip } from './oneTimeTips';

const PRESS_DELAY = 100;

interface Props {
  /** Also the storage key that remembers the dismissal. */
  id: string;
  text: string;
  onPress?: () => void;
  /**
   * Without it a press leaves the bubble where it is.
   */
  hideWhenPress?: boolean;
  withRedDot?: boolean;
  containerStyle?: StyleProp<ViewStyle>;
  innerStyle?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  arrowStyle?: StyleProp<ViewStyle>;
}

/** A bubble that is shown until it has been dismissed once. */
export function OneTimeTip({
  id,
  text,
  onPress,
  hideWhenPress,
  withRedDot,
  containerStyle,
  innerStyle,
  textStyle,
  arrowStyle,
}: Props) {
  // Hidden at first, so a tip dismissed earlier doesn't flash before `followTip` reports.
  const [isVisible, setIsVisible] = useState(false);
  // What `followTip` returns becomes the effect's cleanup, run on unmount and before another `id`
  // is followed.
  useEffect(() => followTip(id, setIsVisible), [id]);
  if (!isVisible) return null;

  const press = () => {
    if (hideWhenPress) dismissTip(id);
    // The timer isn't tied to the bubble, so `onPress` still runs after the dismissal has removed
    // it.
    setTimeout(() => onPress?.(), PRESS_DELAY);
  };

  return (
    <Pressable accessibilityRole="button" onPress={press} style={[styles.place, containerStyle]}>
      <View style={[styles.arrow, arrowStyle]} />
      <View style={[styles.bubble, innerStyle]}>
        {withRedDot && <View style={styles.dot} />}
        <Text style={[styles.text, textStyle]}>{text}</Text>
      </View>
    </Pressable>
  );
}

/**
 * The arrow is a turned square drawn under the bubble. Its centre lies at 3 + 5.5 = 8.5 and its
 * half diagonal is about 7.8, so roughly 5 units show above the bubble's edge at 6.
 */
const styles = StyleSheet.create({
  place: { position: 'absolute', paddingTop: 6 },
  arrow: {
    position: 'absolute',
    top: 3,
    right: 25,
    width: 11,
    height: 11,
    borderRadius: 2,
    backgroundColor: color.white,
    transform: [{ rotate: '45deg' }],
  },
  bubble: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderRadius: 12,
    backgroundColor: color.white,
    boxShadow: '0 2px 10px rgba(25, 28, 30, 0.12)',
  },
  dot: { width: 6, height: 6, marginRight: 6, borderRadius: 3, backgroundColor: color.red },
  text: { flexShrink: 1, fontSize: 13, lineHeight: 18, color: color.t2 },
});
