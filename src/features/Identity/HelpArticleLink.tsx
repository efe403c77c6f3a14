/*
 * Draws a help icon and a line of text as one link, and leaves what opens to onPress. The caller's
 * style comes last in the list, so it wins over the built-in ones, the fading while pressed
 * included.
 */
import { Pressable, type StyleProp, Text, type ViewStyle } from 'react-native';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';

interface Props {
  text: string;
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
}

export const HelpArticleLink = ({ text, onPress, style }: Props) => (
  <Pressable
    accessibilityRole="link"
    hitSlop={TOUCH_MARGIN}
    onPress={onPress}
    style={({ pressed }) => [styles.link, pressed && styles.pressed, style]}
  >
    <Image source={icon.helpGrayMin} style={styles.icon} />
    <Text style={styles.text}>{text}</Text>
  </Pressable>
);

/**
 * Extends the touch area by 8 on each side without changing the layout.
 */
const TOUCH_MARGIN = 8;

const styles = StyleSheet.create({
  link: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.6 },
  icon: { width: 15, height: 15, marginRight: 5 },
  text: { flexShrink: 1, color: color.t4, fontSize: 13, lineHeight: 19 },
});
