/*
 * Stacks a title and a smaller line, centred, and groups them so that a screen reader meets one
 * header.
 */
import { type StyleProp, Text, type TextStyle, View } from 'react-native';
import { color } from '@/ui/style';

interface Props {
  title?: string;
  subTitle?: string;
  /**
   * A whole text style, not a bare colour; it comes last, so it wins over the default.
   */
  subTitleColor?: StyleProp<TextStyle>;
  /**
   * Left out, the title wraps without a limit.
   */
  titleLines?: number;
  subTitleLines?: number;
}

/** A title over a smaller line. */
export const NavTitle = ({ title, subTitle, subTitleColor, titleLines, subTitleLines }: Props) => (
  <View accessible accessibilityRole="header" style={styles.column}>
    <Text numberOfLines={titleLines} style={styles.title}>
      {title}
    </Text>
    <Text numberOfLines={subTitleLines} style={[styles.subTitle, subTitleColor]}>
      {subTitle}
    </Text>
  </View>
);

const styles = {
  column: { alignItems: 'center', justifyContent: 'center', flexShrink: 1 },
  title: { fontSize: 13 },
  subTitle: { color: color.info, fontSize: 11 },
} as const;
